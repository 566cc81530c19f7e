import { StyleSheet, Text, TextInput, View } from 'react-native';
import { RowGroup } from '@/components/RowGroup';
import { SwitchRow } from '@/components/SwitchRow';
import {
  areOpeningTimes,
  type OpeningHours,
  WEEKDAYS,
  type Weekday,
} from '@/domain/onlineOrders/deliverySettings';
import { BorderRadius, Colors, FontSize, Layout, Space, Type } from '@/theme';

interface Props {
  hours: Record<Weekday, OpeningHours>;
  /** The server's. */
  found: Record<Weekday, OpeningHours>;
  onChange: (hours: Record<Weekday, OpeningHours>) => void;
}

export const shortDay = (day: Weekday) => day.charAt(0).toUpperCase() + day.slice(1, 3);

/** A day that is switched off keeps its times, so that they are there when it is switched on again. */
export function BusinessHours({ hours, found, onChange }: Props) {
  return (
    <RowGroup title="BUSINESS HOURS">
      {WEEKDAYS.map((day) => {
        const { open, close, closed } = hours[day];
        const change = (part: Partial<OpeningHours>) =>
          onChange({ ...hours, [day]: { ...hours[day], ...part } });
        const name = shortDay(day);
        // Wrong times could not be mended while they are hidden, and would keep the form from being saved.
        const kept = areOpeningTimes(hours[day], found[day]) ? hours[day] : found[day];
        return (
          <View key={day} style={styles.day}>
            <View style={styles.name}>
              <SwitchRow
                label={name}
                value={!closed}
                onValueChange={(isOpen) => change({ ...kept, closed: !isOpen })}
              />
            </View>
            {closed ? (
              <Text style={styles.closed}>Closed</Text>
            ) : (
              <View style={styles.times}>
                <Clock
                  label={`${name}, opens`}
                  placeholder="09:00"
                  value={open}
                  onChange={(text) => change({ open: text })}
                />
                <Text style={[Type.body, { color: Colors.textSecondary }]}>–</Text>
                <Clock
                  label={`${name}, closes`}
                  placeholder="22:00"
                  value={close}
                  onChange={(text) => change({ close: text })}
                />
              </View>
            )}
          </View>
        );
      })}
    </RowGroup>
  );
}

interface ClockProps {
  label: string;
  placeholder: string;
  value: string;
  onChange: (text: string) => void;
}

function Clock({ label, placeholder, value, onChange }: ClockProps) {
  return (
    <TextInput
      accessibilityLabel={label}
      placeholder={placeholder}
      placeholderTextColor={Colors.textHint}
      value={value}
      onChangeText={(text) => onChange(text.trim())}
      style={styles.clock}
    />
  );
}

const styles = StyleSheet.create({
  day: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: Space[3] },
  name: { width: 108 },
  times: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  closed: { ...Type.body, textAlign: 'right', color: Colors.textSecondary },
  clock: {
    width: 68,
    minHeight: 40,
    paddingHorizontal: Space[1],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.sm,
    fontSize: FontSize.md,
    textAlign: 'center',
    color: Colors.textPrimary,
    borderColor: Colors.borderStrong,
  },
});
