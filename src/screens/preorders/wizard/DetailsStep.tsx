import { useState } from 'react';
import { Keyboard } from 'react-native';
import { OptionRow } from '@/components/OptionRow';
import { TextField } from '@/components/TextField';
import { useCartStore } from '@/domain/cart/cartStore';
import type { PreOrderFulfillmentDetails } from '@/domain/orders/types';
import { formatSchedule } from '@/domain/preorders/schedule';
import { parseTimestamp } from '@/utils/timeFormatter';
import { PreorderSchedulePicker } from '../PreorderSchedulePicker';
import { guestCountOf, type PreOrderSetup } from './setup';

interface Props {
  setup: PreOrderSetup;
  onChange: (part: Partial<PreOrderSetup>) => void;
}

/** The time of the pre-order, and the fields that its type needs. What was typed for another type isn't lost. */
export function DetailsStep({ setup: { type, details }, onChange }: Props) {
  const scheduledAtIso = useCartStore((cart) => cart.scheduledAtIso);
  const setScheduledAt = useCartStore((cart) => cart.setScheduledAt);
  const [isScheduling, setScheduling] = useState(false);
  const time = parseTimestamp(scheduledAtIso);
  const change = (part: PreOrderFulfillmentDetails) => onChange({ details: { ...details, ...part } });
  const hasAddress = type === 'delivery' || (type === 'phone_order' && details.deliveryAddress !== undefined);
  return (
    <>
      <OptionRow
        icon="calendar-outline"
        label={time ? formatSchedule(time) : 'Set date & time'}
        tone="primary"
        onPress={() => {
          // With the keyboard open, the clock would have no room.
          Keyboard.dismiss();
          setScheduling(true);
        }}
      />
      {hasAddress && (
        <>
          <TextField
            multiline
            label="Delivery address *"
            placeholder="Full address"
            value={details.deliveryAddress}
            onChangeText={(deliveryAddress) => change({ deliveryAddress })}
          />
          <TextField
            label="Landmark"
            placeholder="Near…"
            value={details.deliveryLandmark}
            onChangeText={(deliveryLandmark) => change({ deliveryLandmark })}
          />
          <TextField
            label="PIN code"
            placeholder="6-digit PIN"
            keyboardType="number-pad"
            value={details.deliveryPincode}
            onChangeText={(deliveryPincode) => change({ deliveryPincode })}
          />
        </>
      )}
      {type === 'dine_in_reservation' && (
        <TextField
          label="Guest count"
          placeholder="Number of guests"
          keyboardType="number-pad"
          value={String(details.guestCount ?? '')}
          onChangeText={(text) => change({ guestCount: guestCountOf(text) })}
        />
      )}
      {(type === 'pickup' || type === 'walk_in_advance') && (
        <TextField
          label="Vehicle number (optional)"
          placeholder="For curbside pickup"
          autoCapitalize="characters"
          value={details.vehicleNumber}
          onChangeText={(text) => change({ vehicleNumber: text.toUpperCase() })}
        />
      )}
      <TextField
        multiline
        label="Special instructions"
        placeholder="Birthday, allergy, leave at reception…"
        value={details.fulfillmentNotes}
        onChangeText={(fulfillmentNotes) => change({ fulfillmentNotes })}
      />
      <PreorderSchedulePicker
        visible={isScheduling}
        valueIso={scheduledAtIso}
        title="Scheduled time"
        hint="When should this pre-order be ready for the customer?"
        onClose={() => setScheduling(false)}
        onConfirm={setScheduledAt}
      />
    </>
  );
}
