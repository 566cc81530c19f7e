import { useState } from 'react';
import { FormSection } from '@/components/FormSection';
import { Labelled } from '@/components/Labelled';
import { OptionRow } from '@/components/OptionRow';
import { Segments } from '@/components/Segments';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import type { PrinterDevice } from '@/domain/printers/types';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { useTranslation } from '@/i18n';
import { paperSizeOf } from '@/screens/printing/paperSize';
import { PosIcons } from '@/theme';
import type { PrinterSetUp } from './usePrinterSetUp';

const SIZES = [
  { key: '58mm', label: '58mm' },
  { key: '80mm', label: '80mm' },
] as const;

/** Where kitchen tickets come out, and how wide the paper is. */
export function KitchenPrinterCard({ setUp: { found, kitchenPrinter } }: { setUp: PrinterSetUp }) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const setKitchenPrinter = usePrinterPrefsStore((prefs) => prefs.setKitchenPrinter);
  const paperSize = usePosSettingsStore((settings) => settings.paperSize);
  const setPaperSize = usePosSettingsStore((settings) => settings.setPaperSize);
  const devices = [...found.paired, ...found.nearby].filter(({ id }) => id);

  const choose = (device: PrinterDevice | null) => {
    setKitchenPrinter(
      device && { id: device.id, name: device.name, address: device.address, connectionType: 'bluetooth' },
    );
    setOpen(false);
  };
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
      <Labelled label="Paper width" hint="Must match the physical roll in your printer">
        <Segments value={paperSizeOf(paperSize)} options={SIZES} onChange={setPaperSize} />
      </Labelled>
    </FormSection>
  );
}
