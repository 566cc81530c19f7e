/*
 * Shows the current kitchen printer as a row that unfolds into the choices: the same printer as
 * for bills, or a device of the last scan. This card starts no scan itself and reads `found` from
 * `setUp`. A choice goes straight to the preferences store, without connecting, and folds the
 * list.
 */
import { useState } from 'react';
import { FormSection } from '@/components/FormSection';
import { OptionRow } from '@/components/OptionRow';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import type { PrinterDevice } from '@/domain/printers/types';
import { useTranslation } from '@/i18n';
import { PaperWidthField } from '@/screens/printing/PaperWidthField';
import { PosIcons } from '@/theme';
import type { PrinterSetUp } from './usePrinterSetUp';

/** Chooses the printer for kitchen tickets and its paper width. */
export function KitchenPrinterCard({ setUp: { found, kitchenPrinter } }: { setUp: PrinterSetUp }) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const setKitchenPrinter = usePrinterPrefsStore((prefs) => prefs.setKitchenPrinter);
  // The id is the React key and decides which option is marked, so devices without one are left
  // out.
  const devices = [...found.paired, ...found.nearby].filter(({ id }) => id);

  // Null stands for "same as billing" and passes through `&&` unchanged, which clears the separate
  // printer. For a device, just the four listed fields are stored, with the connection type fixed
  // to Bluetooth.
  const choose = (device: PrinterDevice | null) => {
    setKitchenPrinter(
      device && { id: device.id, name: device.name, address: device.address, connectionType: 'bluetooth' },
    );
    setOpen(false);
  };
  // A stored printer that the last scan didn't find is still named in the top row, but then no
  // option below is marked.
  return (
    <FormSection title="Kitchen printer">
      <OptionRow
        icon={PosIcons.dineIn}
        label={kitchenPrinter?.name ?? 'Same as billing'}
        expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
      />
      {isOpen && (
        <>
          <OptionRow
            label="Same as billing (default)"
            description={devices.length === 0 ? t.printingScanForKitchen : undefined}
            selected={!kitchenPrinter}
            onPress={() => choose(null)}
          />
          {devices.map((device) => (
            <OptionRow
              key={device.id}
              label={device.name}
              selected={device.id === kitchenPrinter?.id}
              onPress={() => choose(device)}
            />
          ))}
        </>
      )}
      <PaperWidthField />
    </FormSection>
  );
}
