import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { FieldRow } from '@/components/FieldRow';
import { FormSection } from '@/components/FormSection';
import { Loaded } from '@/components/Loaded';
import { LocationFields } from '@/components/LocationFields';
import { Page } from '@/components/Page';
import { RowGroup } from '@/components/RowGroup';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useLeaveQuestion } from '@/components/useLeaveQuestion';
import { useWrite } from '@/components/useWrite';
import {
  areOpeningTimes,
  type DeliveryAmount,
  type DeliveryForm,
  type DeliverySwitch,
  deliverySettingsBody,
  isAmountText,
  isPositionText,
  lacksPosition,
  useDeliverySettings,
  WEEKDAYS,
} from '@/domain/onlineOrders/deliverySettings';
import { orderAPI } from '@/domain/orders/api';
import { type TranslationTable, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { Colors, Space, Type } from '@/theme';
import { BusinessHours, shortDay } from './BusinessHours';

/** Whether guests find the restaurant online, where it delivers, and for how much. */
export function DeliverySettingsScreen() {
  const settings = useDeliverySettings();
  const reload = async () => {
    const { data, isSuccess } = await settings.refetch();
    return isSuccess ? data : undefined;
  };
  return (
    <Loaded load={settings} loading="Delivery Settings" failed="Could not load delivery settings">
      {(saved) => <Form saved={saved} reload={reload} />}
    </Loaded>
  );
}

const SWITCHES: readonly { name: DeliverySwitch; label: string; hint?: string }[] = [
  {
    name: 'acceptOnlineOrders',
    label: 'Accept online orders',
    hint: 'Master switch for customer app discovery',
  },
  { name: 'isOpen', label: 'Open now' },
  { name: 'temporarilyClosed', label: 'Temporary close', hint: 'Hide from customers without changing hours' },
  { name: 'busyMode', label: 'Busy mode' },
  { name: 'enableDelivery', label: 'Delivery' },
  { name: 'enablePickup', label: 'Pickup / takeaway' },
  { name: 'enableDineIn', label: 'Dine-in' },
  { name: 'cloudKitchen', label: 'Cloud kitchen' },
];

const AMOUNTS: readonly { name: DeliveryAmount; label: string; hint?: string }[] = [
  { name: 'deliveryRadiusKm', label: 'Delivery radius (km)' },
  { name: 'minOrderAmount', label: 'Minimum order (₹)' },
  { name: 'deliveryCharge', label: 'Delivery charge (₹)' },
  { name: 'freeDeliveryAbove', label: 'Free delivery above (₹)', hint: '0 = never free' },
  { name: 'preparationTimeMinutes', label: 'Preparation time (min)' },
  { name: 'maxOrdersPerHour', label: 'Max orders / hour', hint: '0 = unlimited' },
];

/** Returns the title and text of an alert. */
function faultOf(form: DeliveryForm, found: DeliveryForm, t: TranslationTable): [string, string] | null {
  const wrong = AMOUNTS.find(({ name }) => !isAmountText(form[name]));
  if (wrong) return [wrong.label, t.deliveryAmountWrong];
  if (lacksPosition(form)) {
    return ['Location required', 'Set latitude/longitude (map or GPS) before enabling delivery.'];
  }
  if (!isPositionText(form)) return ['Location', t.deliveryPositionWrong];
  const day = WEEKDAYS.find((day) => !areOpeningTimes(form.businessHours[day], found.businessHours[day]));
  return day ? [shortDay(day), t.deliveryTimeWrong] : null;
}

interface FormProps {
  saved: DeliveryForm;
  reload: () => Promise<DeliveryForm | undefined>;
}

function Form({ saved, reload }: FormProps) {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  const { form, changed, change, field, toggle, restart } = useForm(saved);
  useLeaveQuestion(changed, busy);
  const [found, setFound] = useState(saved);
  const body = deliverySettingsBody(form, found);

  const goOnFrom = (current: DeliveryForm) => {
    setFound(current);
    restart(current);
  };
  const save = () => {
    const fault = faultOf(form, found, t);
    if (fault) {
      void dialogs.alert(...fault);
      return;
    }
    void write({
      body,
      send: (body, key) => orderAPI.saveDeliverySettings(body, key, found),
      title: 'Save failed',
      page: 'Delivery Settings',
      failed: 'Save failed',
      async onDone(reply) {
        goOnFrom(form);
        // The server may have corrected some values, so show what it has stored.
        const current = reply && (await reload());
        if (current) goOnFrom(current);
      },
    });
  };

  return (
    <Page
      footer={
        <Button
          fullWidth
          label={busy ? 'Saving…' : 'Save delivery settings'}
          loading={busy}
          disabled={Object.keys(body).length === 0}
          onPress={save}
        />
      }
    >
      <View style={styles.intro}>
        <Text accessibilityRole="header" style={[Type.h3, { color: Colors.textPrimary }]}>
          Online Ordering · Delivery Settings
        </Text>
        <Text style={[Type.body, { color: Colors.textSecondary }]}>
          Customers see this restaurant nearby only when online ordering is on, open, and within delivery
          radius.
        </Text>
      </View>
      <RowGroup title="CHANNELS">
        {SWITCHES.map(({ name, ...row }) => (
          <SwitchRow key={name} {...row} {...toggle(name)} />
        ))}
      </RowGroup>
      <FormSection title="LOCATION">
        <TextField label="Restaurant address" placeholder="Street address" {...field('address')} />
        <FieldRow>
          <TextField label="Area" {...field('area')} />
          <TextField label="City" {...field('city')} />
        </FieldRow>
        <TextField label="Pincode" keyboardType="number-pad" {...field('pincode')} />
        <LocationFields
          latitude={form.latitude}
          longitude={form.longitude}
          onChange={change}
          locate="Auto GPS"
          locating="Detecting…"
          pick="Pin on map"
          denied={['Permission needed', 'Allow location access to auto-detect GPS.']}
          failed={(error) => ['GPS failed', (error instanceof Error && error.message) || 'Try map picker']}
          found={{ title: 'Location updated from GPS' }}
        />
      </FormSection>
      <FormSection title="DELIVERY ECONOMICS">
        {AMOUNTS.map(({ name, ...texts }) => (
          <TextField
            key={name}
            {...texts}
            {...field(name)}
            keyboardType={name === 'deliveryRadiusKm' ? 'decimal-pad' : 'number-pad'}
            error={isAmountText(form[name]) ? null : t.deliveryAmountWrong}
          />
        ))}
        <TextField
          label="Serviceable pincodes"
          hint="Optional, comma-separated"
          {...field('serviceablePincodes')}
        />
      </FormSection>
      <BusinessHours
        hours={form.businessHours}
        found={found.businessHours}
        onChange={(businessHours) => change({ businessHours })}
      />
    </Page>
  );
}

const styles = StyleSheet.create({ intro: { gap: Space[1] } });
