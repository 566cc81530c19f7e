/*
 * Builds a complete vendor form on a sample record and shows what it sends. SampleForm passes the
 * load to Loaded, which calls back with a vendor, so Form has its starting values from its first
 * render. Edits live in the form hook; save checks the coordinates, hands the changes to useWrite
 * and restarts the form from the saved record once the pretend request succeeds. Every attempt
 * that gets as far as sending adds a line below the fields.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Button } from '@/components/Button';
import { ChipSet } from '@/components/ChipSet';
import { FieldRow } from '@/components/FieldRow';
import { FormSection } from '@/components/FormSection';
import { Labelled } from '@/components/Labelled';
import type { Load } from '@/components/Load';
import { Loaded } from '@/components/Loaded';
import { LocationFields } from '@/components/LocationFields';
import { Page } from '@/components/Page';
import { Segments } from '@/components/Segments';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { Colors, Type } from '@/theme';
import { isYmd } from '@/utils/calendar';
import { coordsToPayload } from '@/utils/coordinates';
import { pause } from '@/utils/pause';

/**
 * Also the source of the Vendor type, so a key added here becomes a name that the form helpers
 * accept. The coordinates are kept as text, like the other typed fields.
 */
export const sampleVendor = {
  name: 'Sri Venkateshwara Organic Vegetables & Dairy Wholesale Traders',
  phone: '9845012345',
  since: '2026-02-28',
  address: '',
  latitude: '',
  longitude: '',
  diet: 'veg',
  tags: ['inStock'],
  isActive: true,
};

/**
 * Inference widens the literals: diet is a string and tags a string array, so the compiler does
 * not hold either to the keys offered in the form.
 */
type Vendor = typeof sampleVendor;

/** A form as areas build them. */
export const SampleForm = ({ load }: { load: Load<Vendor> }) => {
  const { t } = useTranslation();
  return (
    <Loaded load={load} loading={t.vendorLoading}>
      {(vendor) => <Form vendor={vendor} />}
    </Loaded>
  );
};

function Form({ vendor }: { vendor: Vendor }) {
  const { t } = useTranslation();
  const { form, field, toggle, choice, change, changed, restart } = useForm(vendor);
  const { busy, write } = useWrite();
  const [sent, setSent] = useState<string[]>([]);
  // Worked out again on each render, so the error on the date field comes and goes with the
  // typing.
  const isDay = isYmd(form.since);

  // Ends with an alert, before any write, when coordsToPayload returns nothing usable for the two
  // coordinate texts; no line is logged then. The button discards the result with void.
  const save = () => {
    const hasPlace = coordsToPayload(form.latitude, form.longitude);
    if (!hasPlace) return dialogs.alert(t.vendorEditTitle, t.deliveryPositionWrong);
    return write({
      body: changed,
      async send(body, key) {
        // Logged before the pause and the name check, so a refused attempt leaves its key and body
        // on the screen too.
        setSent((earlier) => [...earlier, `${key} ${JSON.stringify(body)}`]);
        await pause(1_000);
        // A name of spaces trims to nothing and is refused like an empty one. The error comes
        // after the pause, as a server's answer would.
        if (!form.name.trim()) throw new Error(t.vendorNameRequired);
        return { ...form, name: form.name.trim() };
      },
      title: t.vendorEditTitle,
      failed: t.vendorSaveFailed,
      done: t.vendorUpdated,
      // Restarts from the returned record rather than from the typed values, which brings the
      // trimmed name into the field: " Curd " becomes "Curd". Without a record the form is left
      // alone.
      onDone: (saved) => saved && restart(saved),
    });
  };

  // LocationFields reports through change, so its coordinates land in the same form values that
  // save checks.
  return (
    <Page footer={<Button fullWidth label={t.saveChanges} loading={busy} onPress={() => void save()} />}>
      <FormSection title={t.menuBasicsSection}>
        <TextField label={t.vendorFieldName} {...field('name')} />
        <FieldRow>
          <TextField label={t.vendorFieldPhone} keyboardType="phone-pad" {...field('phone')} />
          <TextField
            label="YYYY-MM-DD"
            keyboardType="number-pad"
            error={isDay ? null : 'YYYY-MM-DD'}
            {...field('since')}
          />
        </FieldRow>
        <Labelled label={t.diet}>
          <Segments
            options={[
              { key: 'veg', label: t.veg },
              { key: 'nonVeg', label: t.nonVeg },
            ]}
            {...choice('diet')}
          />
        </Labelled>
        <Labelled label={t.stockDeductionTitle} hint={t.languageSubtitle}>
          <ChipSet
            accessibilityLabel={t.stockDeductionTitle}
            options={(['inStock', 'uncategorized', 'stockDeductionTitle', 'active', 'paused'] as const).map(
              (name) => ({ value: name as string, label: t[name] }),
            )}
            {...choice('tags')}
          />
        </Labelled>
        <SwitchRow label={t.active} {...toggle('isActive')} />
      </FormSection>
      <FormSection title={t.vendorFieldAddress}>
        <TextField label={t.vendorFieldAddress} multiline {...field('address')} />
        <LocationFields
          latitude={form.latitude}
          longitude={form.longitude}
          onChange={change}
          locate="Use Current Location"
          pick="Pick on Map"
          denied={['Location', 'Allow location access to set your restaurant exact location.']}
          failed={() => ['Location', 'Could not get current GPS location. Try map picker.']}
          found={{ title: 'Location captured', subtitle: 'Exact GPS coordinates are ready to save.' }}
        />
      </FormSection>
      <Text style={styles.sent}>{sent.join('\n')}</Text>
    </Page>
  );
}

const styles = StyleSheet.create({ sent: { ...Type.caption, color: Colors.textSecondary } });
