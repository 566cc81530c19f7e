/*
 * Edits the restaurant's tax settings and the numbering of its bills and kitchen tickets, as one
 * form with one save button. The panel loads the restaurant and then mounts Form, which holds the
 * typed values and compares them with the server's. Numbering has no state of its own and reports
 * each edit to Form. Saving sends only what taxChange finds, and the saved restaurant then becomes
 * the new base for comparison.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { FormSection } from '@/components/FormSection';
import { inputsOf } from '@/components/inputsOf';
import { Labelled } from '@/components/Labelled';
import { Loaded } from '@/components/Loaded';
import { OptionRow } from '@/components/OptionRow';
import { RowGroup } from '@/components/RowGroup';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useLeaveQuestion } from '@/components/useLeaveQuestion';
import { useWrite } from '@/components/useWrite';
import { updateRestaurantBillingSettings, useFreshRestaurant } from '@/domain/restaurant/billing';
import {
  gstModeWhenOn,
  isGstPercentAllowed,
  isNoGstTyped,
  nextInvoiceNumber,
  type TaxForm,
  taxChange,
  taxFormOf,
  typedTaxSettings,
} from '@/domain/restaurant/taxForm';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { Notice } from '@/screens/printing/Notice';
import { useAuthStore } from '@/server/session/authStore';
import { canManageBillingSettings } from '@/server/session/roles';
import type { AuthRestaurant } from '@/server/session/user';
import { BorderRadius, Colors, FontWeight, Layout, Type } from '@/theme';

/**
 * "No tax" can be picked while GST is enabled, so the switch and the mode are two separate
 * settings.
 */
const MODES = [
  { value: 'inclusive', label: 'GST inclusive' },
  { value: 'exclusive', label: 'GST exclusive' },
  { value: 'no_tax', label: 'No tax' },
] as const;

/** The restaurant's taxes, and how its bills and tickets are numbered. */
export function TaxInvoiceSettingsPanel() {
  const { t } = useTranslation();
  const restaurant = useFreshRestaurant();
  // Form is mounted only once there is a restaurant, so it needs no case for missing data.
  return (
    <Loaded load={restaurant} loading={t.taxSettingsLoading}>
      {(loaded) => <Form loaded={loaded} />}
    </Loaded>
  );
}

/**
 * `loaded` is only the start value of the state below. A later `loaded` does not replace it while
 * the form is mounted, so a refresh cannot wipe out what was typed.
 */
function Form({ loaded }: { loaded: AuthRestaurant }) {
  const { t } = useTranslation();
  const mayEdit = useAuthStore(({ user }) => canManageBillingSettings(user?.role));
  const { busy, write } = useWrite();
  /** The server's values when the form was opened, or after the last save. */
  const [restaurant, setRestaurant] = useState(loaded);
  const { form, change, changed, field, toggle, choice, restart } = useForm(() => taxFormOf(restaurant));
  // Gets the edited fields and the busy flag, to decide whether leaving the page needs a question.
  useLeaveQuestion(changed, busy);
  // Worked out on every render: it is both the body of the save and the test for the button, which
  // is closed as long as this object has no keys.
  const settings = taxChange(form, changed, restaurant);
  // Only an edited rate is checked. If the stored rate is not an allowed one and just the invoice
  // prefix is changed, this is false and the prefix can still be saved.
  const isPercentWrong =
    changed.defaultGstPercent !== undefined && !isGstPercentAllowed(form.defaultGstPercent);
  // A rate that means "no GST" gets its own help text, apart from that for other wrong rates. It
  // is shown below the field and again in the alert.
  const percentHelp = isNoGstTyped(form.defaultGstPercent) ? t.gstPercentNone : t.gstPercentWrong;

  // A wrong rate does not close the save button; pressing it explains the problem and sends
  // nothing.
  const save = () => {
    if (isPercentWrong) {
      void dialogs.alert('Save failed', percentHelp);
      return;
    }
    void write({
      body: settings,
      send: updateRestaurantBillingSettings,
      title: 'Save failed',
      page: 'Tax & invoice settings',
      failed: 'Could not save settings.',
      done: { title: 'Billing settings saved', subtitle: 'Tax & invoice rules updated.' },
      onDone(reply) {
        // Without a reply the saved state is put together here: the old restaurant with the sent
        // settings laid over its own. If only `kotPrefix` was sent, all other settings keep their
        // old values.
        const saved = reply ?? { ...restaurant, settings: { ...restaurant.settings, ...settings } };
        setRestaurant(saved);
        // The form is built from `saved` and not from `restaurant`, which in this closure is still
        // the old value, as a state change shows only in the next render.
        restart(taxFormOf(saved));
      },
    });
  };

  // Turning GST on while the mode is 'no_tax' also sets a mode from gstModeWhenOn, as GST would
  // otherwise be enabled with no tax chosen. With 'inclusive' the condition is false, spreading it
  // adds nothing, and only `gstEnabled` changes. Turning GST off leaves the mode alone and closes
  // the mode, rate and breakup fields.
  return (
    <>
      {!mayEdit && (
        <Notice
          icon="lock-closed-outline"
          tone="warning"
          text="Owner or admin required to edit tax settings."
        />
      )}
      <FormSection title="Tax configuration">
        <RowGroup>
          <SwitchRow
            label="Enable GST billing"
            hint="When off, no GST is charged or printed on bills"
            value={form.gstEnabled}
            onValueChange={(gstEnabled) =>
              change({
                gstEnabled,
                ...(gstEnabled && form.gstMode === 'no_tax' && { gstMode: gstModeWhenOn(restaurant) }),
                // The field is closed now: a wrong rate in it could not be mended, and would keep the form from being saved.
                ...(isPercentWrong && { defaultGstPercent: taxFormOf(restaurant).defaultGstPercent }),
              })
            }
            disabled={!mayEdit}
          />
        </RowGroup>
        <Labelled label="GST mode">
          <ChipRow
            wrap
            accessibilityLabel="GST mode"
            options={MODES}
            {...choice('gstMode')}
            disabled={!mayEdit || !form.gstEnabled}
          />
        </Labelled>
        <TextField
          label="Default GST %"
          keyboardType="decimal-pad"
          editable={mayEdit && form.gstEnabled}
          error={isPercentWrong ? percentHelp : null}
          {...field('defaultGstPercent')}
        />
        <RowGroup>
          <SwitchRow
            label="Show GST breakup on bill"
            {...toggle('showGstBreakup')}
            disabled={!mayEdit || !form.gstEnabled}
          />
        </RowGroup>
      </FormSection>
      <Numbering form={form} onChange={change} restaurant={restaurant} mayEdit={mayEdit} />
      <Button
        fullWidth
        size="lg"
        label="Save tax & invoice settings"
        loading={busy}
        disabled={!mayEdit || Object.keys(settings).length === 0}
        onPress={save}
      />
    </>
  );
}

/**
 * The examples are fixed samples that show the shape of each format. They do not follow the typed
 * prefix or branch code; the preview below the fields does.
 */
const FORMATS = [
  { value: 'sequential', label: 'Sequential', example: 'INV-000124' },
  { value: 'date_sequential', label: 'Date + seq', example: 'INV-20260527-000124' },
  { value: 'branch_sequential', label: 'Branch + seq', example: 'IND-000124' },
  { value: 'fy_sequential', label: 'Financial year', example: 'FY25-26-000124' },
];

/** The server takes at most 20 characters. */
const CODE = { autoCapitalize: 'characters', autoCorrect: false, maxLength: 20 } as const;

/**
 * `form` holds the unsaved values, while `restaurant` is the last saved state. `onChange` takes
 * only the fields that change, so one edit leaves the others as they are.
 */
interface NumberingProps {
  form: TaxForm;
  onChange: (part: Partial<TaxForm>) => void;
  restaurant: AuthRestaurant;
  mayEdit: boolean;
}

/** How bills and kitchen tickets are numbered. */
function Numbering({ form, onChange, restaurant, mayEdit }: NumberingProps) {
  // Built on the form of the parent, so edits made here count as changes there and are sent by the
  // same save button.
  const { field } = inputsOf(form, onChange);
  // Both previews follow the typing, before anything is saved. The ticket example takes its prefix
  // from typedTaxSettings, so it shows the converted value and not the raw text: a prefix of "KOT"
  // gives "KOT-000451", where the number is a fixed sample.
  return (
    <>
      <FormSection title="Invoice numbering">
        <TextField label="Invoice prefix" editable={mayEdit} {...CODE} {...field('invoicePrefix')} />
        <Labelled label="Number format">
          <View role="radiogroup" aria-label="Number format" style={styles.formats}>
            {FORMATS.map(({ value, label, example }) => (
              <OptionRow
                key={value}
                label={label}
                description={example}
                selected={form.invoiceNumberFormat === value}
                disabled={!mayEdit}
                onPress={() => onChange({ invoiceNumberFormat: value })}
              />
            ))}
          </View>
        </Labelled>
        <TextField
          label="Starting number"
          keyboardType="number-pad"
          maxLength={9}
          editable={mayEdit}
          {...field('invoiceSequenceStart')}
        />
        <TextField
          label="Branch code (optional)"
          placeholder="IND"
          editable={mayEdit}
          {...CODE}
          {...field('branchCode')}
        />
        <Preview label="Next invoice preview" number={nextInvoiceNumber(form, restaurant)} />
      </FormSection>
      <FormSection title="KOT numbering">
        <TextField label="KOT prefix" editable={mayEdit} {...CODE} {...field('kotPrefix')} />
        <Preview label="KOT example" number={`${typedTaxSettings(form).kotPrefix}-000451`} />
      </FormSection>
    </>
  );
}

/**
 * Draws a finished number under its label; the callers work the number out.
 */
const Preview = ({ label, number }: { label: string; number: string }) => (
  <View style={styles.preview}>
    <Text style={styles.label}>{label}</Text>
    <Text style={styles.number}>{number}</Text>
  </View>
);

const styles = StyleSheet.create({
  formats: { gap: 8 },
  preview: {
    gap: 4,
    padding: Layout.cardPadding,
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.primarySubtle,
  },
  label: { ...Type.label, color: Colors.textMutedStrong },
  number: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.primary },
});
