/*
 * Lets staff pick a day and a time in a bottom sheet and hands the result to onConfirm as an ISO
 * string. The choice is kept as four parts (day, hour, minute, period), which the chips and the
 * three columns change one at a time. On each render chosenTime makes a time of these parts, and
 * that time drives both the preview and the Done button. The parts are preset again whenever the
 * sheet opens or its value changes while it is open.
 */
import { useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { selectedButton } from '@/components/browserControls';
import { ChipRow } from '@/components/ChipRow';
import { DialogButtons } from '@/components/DialogButtons';
import {
  buildDayOptions,
  chosenTime,
  confirmedTimeIso,
  formatSchedule,
  presetSchedule,
  SCHEDULE_HOURS,
  SCHEDULE_MINUTES,
  SCHEDULE_PERIODS,
  type ScheduleChoice,
} from '@/domain/preorders/schedule';
import { BorderRadius, Colors, FontWeight, Frame, Space, Type } from '@/theme';

interface Props {
  visible: boolean;
  valueIso: string | null;
  onClose: () => void;
  onConfirm: (iso: string) => void;
  title?: string;
  hint?: string;
}

/**
 * The choice before the first opening, also kept if that opening has no value to preset from. The
 * clock parts are filled in already, so picking a day changes dayKey alone.
 */
const NO_DAY: ScheduleChoice = { dayKey: '', hour: 12, minute: 0, period: 'AM' };

/** Chooses when a pre-order must be ready: one of the next 14 days, and a quarter of an hour. */
export function PreorderSchedulePicker({
  visible,
  valueIso,
  onClose,
  onConfirm,
  title = 'Pickup / service time',
  hint = 'Choose when this pre-order should be ready.',
}: Props) {
  const [choice, setChoice] = useState(NO_DAY);
  // The function itself is passed, so React calls it just for the first render. Later lists come
  // from the preset step below.
  const [days, setDays] = useState(buildDayOptions);
  // Null stands for a closed sheet, while an open one without a value has a string. The two
  // differ, so opening without a value is noticed as well.
  const shownValue = visible ? (valueIso ?? '') : null;
  const [presetFor, setPresetFor] = useState<string | null>(null);
  // State is set during render, so React renders again with the preset choice before anything old
  // is shown. The next pass finds both values equal, which ends the loop. Closing stores null, so
  // opening again with the same value presets again and undoes what was tapped but not confirmed.
  if (shownValue !== presetFor) {
    setPresetFor(shownValue);
    if (visible) {
      // The days count from the present, so a list from an earlier opening could start with a day
      // that has passed.
      setDays(buildDayOptions());
      // Without a usable value the last choice stays, even one from an opening that was cancelled.
      setChoice(presetSchedule(valueIso) ?? choice);
    }
  }
  const change = (part: Partial<ScheduleChoice>) => setChoice({ ...choice, ...part });
  // While this is falsy, Done is disabled and the preview is hidden.
  const time = chosenTime(days, choice);
  return (
    <BottomSheet
      open={visible}
      onClose={onClose}
      title={title}
      subtitle={hint}
      footer={
        <DialogButtons
          label="Done"
          disabled={!time}
          onCancel={onClose}
          onSubmit={() => {
            if (time) onConfirm(confirmedTimeIso(time));
            onClose();
          }}
        />
      }
    >
      <Text style={styles.heading}>Date</Text>
      <ChipRow
        accessibilityLabel="Date"
        options={days.map(({ key, label }) => ({ value: key, label }))}
        value={choice.dayKey}
        onChange={(dayKey) => change({ dayKey })}
      />
      <Text style={styles.heading}>Time</Text>
      <View style={styles.clock}>
        <Column
          name="Hour"
          options={SCHEDULE_HOURS}
          value={choice.hour}
          onChange={(hour) => change({ hour })}
        />
        <Column
          name="Minute"
          options={SCHEDULE_MINUTES}
          value={choice.minute}
          onChange={(minute) => change({ minute })}
        />
        <Column
          name="AM or PM"
          options={SCHEDULE_PERIODS}
          value={choice.period}
          onChange={(period) => change({ period })}
        />
      </View>
      {time && <Text style={styles.preview}>{formatSchedule(time)}</Text>}
    </BottomSheet>
  );
}

interface ColumnProps<Value> {
  name: string;
  options: readonly Value[];
  value: Value;
  onChange: (value: Value) => void;
}

/**
 * Shared by the entry style and the scroll offset, which must agree. An entry at index 3 scrolls
 * to (3 - 1) * 44 = 88, which puts index 2 at the top.
 */
const ENTRY_HEIGHT = 44;

/**
 * One scrolling column of the clock. It scrolls to the chosen entry on layout, not on each tap, so
 * the entries stay put under the finger. Numbers are padded to two digits (5 shows as "05"), while
 * "AM" is long enough already.
 */
function Column<Value extends string | number>({ name, options, value, onChange }: ColumnProps<Value>) {
  const view = useRef<ScrollView>(null);
  return (
    <ScrollView
      ref={view}
      role="group"
      aria-label={name}
      nestedScrollEnabled
      showsVerticalScrollIndicator={false}
      // Scrolls so that the entry above the chosen one is in view, and shows that there are more.
      onLayout={() =>
        view.current?.scrollTo({ y: (options.indexOf(value) - 1) * ENTRY_HEIGHT, animated: false })
      }
      style={styles.column}
    >
      {options.map((option) => {
        const isChosen = option === value;
        return (
          <Pressable
            key={option}
            accessibilityRole="button"
            {...selectedButton(isChosen)}
            onPress={() => onChange(option)}
            style={({ pressed }) => [
              styles.entry,
              isChosen && { backgroundColor: Colors.primary },
              pressed && styles.pressed,
            ]}
          >
            <Text style={[styles.entryText, { color: isChosen ? Colors.textInverse : Colors.textPrimary }]}>
              {String(option).padStart(2, '0')}
            </Text>
          </Pressable>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  heading: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.textMutedStrong },
  clock: { ...Frame.md, flexDirection: 'row', gap: Space[2], padding: Space[1] },
  // Room for four entries, so that minutes and am/pm need no scrolling.
  column: { flex: 1, height: 4 * ENTRY_HEIGHT },
  entry: {
    height: ENTRY_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BorderRadius.sm,
  },
  entryText: { ...Type.bodyMd, fontWeight: FontWeight.bold },
  pressed: { opacity: 0.8 },
  preview: { ...Type.bodyMd, fontWeight: FontWeight.bold, textAlign: 'center', color: Colors.primaryPressed },
});
