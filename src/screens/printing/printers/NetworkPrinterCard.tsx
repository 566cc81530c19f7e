/*
 * Collects name, address, port and use of a network printer and passes them to
 * `setUp.saveNetwork`. The outer component derives the known values from the stored billing
 * printer, and the inner one holds what the user types. They are separate so that a change of the
 * key can discard the inner form's state and start it with new values.
 */
import { StyleSheet, Text } from 'react-native';
import { Button } from '@/components/Button';
import { FieldRow } from '@/components/FieldRow';
import { FormSection } from '@/components/FormSection';
import { Labelled } from '@/components/Labelled';
import { Segments } from '@/components/Segments';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { type NetworkPrinterForm, networkFormOf } from '@/domain/printers/networkPrinter';
import { Colors, Type } from '@/theme';
import type { PrinterSetUp } from './usePrinterSetUp';

/**
 * The keys are the values that the form stores in `use`, so they must fit `NetworkPrinterForm`;
 * the labels are for display.
 */
const USES = [
  { key: 'billing', label: 'Billing' },
  { key: 'kitchen', label: 'Kitchen' },
] as const;

/** For a printer that is connected to the restaurant's network. */
export function NetworkPrinterCard({ setUp }: { setUp: PrinterSetUp }) {
  // Worked out anew on each render, so the key below is made from its content. Equal values give
  // the same key, and a render caused by something else, such as a running job, doesn't wipe what
  // was typed.
  const known = networkFormOf(setUp.billingPrinter);
  // With the printer as key, the form starts anew when another network printer is stored.
  return <Form key={JSON.stringify(known)} known={known} setUp={setUp} />;
}

interface FormProps {
  known: ReturnType<typeof networkFormOf>;
  setUp: PrinterSetUp;
}

function Form({ known, setUp: { linkJob, saveNetwork } }: FormProps) {
  // `known` is spread last, so its values win over these defaults, which apply when there is
  // nothing known. The port is kept as text, like the other typed fields.
  const { form, field, choice } = useForm<NetworkPrinterForm>({
    name: 'Network printer',
    host: '',
    port: '9100',
    use: 'billing',
    ...known,
  });
  // Tells this card's own job from others: the button shows progress just for 'network', but is
  // disabled during any link job, so that two don't overlap.
  const isSaving = linkJob === 'network';
  return (
    <FormSection title="Add network thermal printer">
      <Text style={styles.hint}>Wi‑Fi / LAN printer · ESC/POS TCP · default port 9100</Text>
      <TextField label="Printer name" placeholder="Kitchen LAN" autoCapitalize="words" {...field('name')} />
      <FieldRow>
        <TextField
          label="IP address"
          placeholder="192.168.1.50"
          keyboardType="decimal-pad"
          autoCapitalize="none"
          autoCorrect={false}
          {...field('host')}
        />
        <TextField label="Port" placeholder="9100" keyboardType="number-pad" {...field('port')} />
      </FieldRow>
      <Labelled label="Assign as">
        <Segments options={USES} {...choice('use')} />
      </Labelled>
      <Button
        fullWidth
        label={isSaving ? 'Connecting…' : 'Save & test network printer'}
        loading={isSaving}
        disabled={linkJob !== null}
        onPress={() => void saveNetwork(form)}
      />
    </FormSection>
  );
}

const styles = StyleSheet.create({ hint: { ...Type.label, color: Colors.textSecondary } });
