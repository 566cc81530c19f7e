/*
 * Lets the user choose the period of the report, as today, a single day or a range, and names the
 * current choice below. The state comes in whole as props and the controls call its setters, so
 * nothing is kept here and a choice shows once new props arrive. A single day is picked from a
 * list where business days are enabled, and typed as a date where they are not.
 */
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { pressedBySpace } from '@/components/browserControls';
import { FieldRow } from '@/components/FieldRow';
import { Icon } from '@/components/Icon';
import { Labelled } from '@/components/Labelled';
import { Segments } from '@/components/Segments';
import { TextField } from '@/components/TextField';
import { formatBusinessDateLabel } from '@/domain/reports/reportDates';
import type { ListedDay } from '@/domain/reports/useRecentBusinessDays';
import { type TranslationTable, useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Frame, Space, Type } from '@/theme';
import type { PeriodFields } from './usePeriodChoice';
import type { ReportsState } from './useReportsScreenStateNative';

export function PeriodPicker(state: ReportsState) {
  const { t } = useTranslation();
  const { mode, setMode, businessDayEnabled, daysList, dash, headerDateLabel } = state;
  const isRange = mode === 'range';
  // The label for today and for a single day. A range has its own.
  const scope = businessDayEnabled ? t.reportScopeSalesDayBiz : t.reportScopeSalesDay;
  // With business days enabled and an empty day list, a single day shows neither the list nor a
  // date field, and just the hint remains. The time zone appears for a single day once the
  // dashboard is there, and a dash stands in for an empty date label.
  return (
    <View style={styles.picker}>
      <Segments
        value={mode}
        onChange={setMode}
        options={[
          { key: 'today', label: t.reportModeToday },
          { key: 'custom', label: businessDayEnabled ? t.reportModePickDay : t.reportModePickDate },
          { key: 'range', label: t.reportModeRange },
        ]}
      />
      {isRange && <RangeFields {...state} />}
      {mode === 'custom' && businessDayEnabled && daysList.length > 0 && <DayList {...state} />}
      {mode === 'custom' && !businessDayEnabled && (
        <DateField {...state} label={t.reportPickerDateYmd} name="pickDateYmd" placeholder="2026-01-15" />
      )}
      {mode === 'custom' && (
        <Text style={styles.hint}>
          {businessDayEnabled ? (
            <>
              {t.reportHintCustomBizLine1} <Text style={styles.bold}>{t.reportHintCustomBizBold}</Text>{' '}
              {t.reportHintCustomBizLine2}
            </>
          ) : (
            t.reportHintCustomNoBiz
          )}
        </Text>
      )}
      <View style={styles.period}>
        <Icon name={isRange ? 'time-outline' : 'calendar-outline'} color={Colors.primary} />
        <View style={styles.texts}>
          <Text style={styles.scope}>{isRange ? t.reportScopePeriod : scope}</Text>
          <Text style={styles.date}>{headerDateLabel || '—'}</Text>
        </View>
        {!isRange && dash?.timezone ? <Text style={styles.scope}>{dash.timezone}</Text> : null}
      </View>
    </View>
  );
}

/**
 * Shows an error for one problem of the asked period, the one about the range itself. PeriodReport
 * gives a text for other problems too, in place of the report.
 */
function RangeFields(state: ReportsState) {
  const { t } = useTranslation();
  const { businessDayEnabled, asked } = state;
  return (
    <View style={styles.range}>
      <Text style={styles.title}>{businessDayEnabled ? t.reportRangeBizTitle : t.reportRangeDatesTitle}</Text>
      <FieldRow>
        <DateField {...state} label={t.reportRangeFrom} name="rangeFrom" />
        <DateField {...state} label={t.reportRangeTo} name="rangeTo" />
      </FieldRow>
      {asked.problem === 'reportAdjustRangeHint' && (
        <Text accessibilityLiveRegion="polite" style={styles.error}>
          {t.reportRangeErr}
        </Text>
      )}
    </View>
  );
}

/**
 * Asks for just the two members of the state that a field uses, although callers spread the whole
 * state into it.
 */
type FieldProps = Pick<ReportsState, 'fields' | 'setField'> & {
  /**
   * The key under which the text is read and written, which lets one component serve the single
   * date and both ends of the range.
   */
  name: keyof PeriodFields;
  label: string;
  placeholder?: string;
};

/**
 * Passes the text on with each keystroke and without a check, so a half-typed date such as 2026-01
 * reaches setField as it stands. The field shows what the state holds, so setField has to store
 * the text or typing has no effect.
 */
const DateField = ({ fields, setField, name, label, placeholder = 'YYYY-MM-DD' }: FieldProps) => (
  <TextField
    label={label}
    placeholder={placeholder}
    value={fields[name]}
    onChangeText={(text) => setField(name, text)}
    autoCapitalize="none"
    autoCorrect={false}
  />
);

function DayList({ daysList, selectedCustomDay, setCustomDayId, todayYmdDevice }: ReportsState) {
  const { t } = useTranslation();
  // This list scrolls inside a page, for which Android needs nestedScrollEnabled. With the taps
  // setting, the first tap chooses a day even while the keyboard is open, instead of just closing
  // it.
  return (
    <Labelled label={t.reportPickerBizDay}>
      <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={styles.days}>
        {daysList.map((day) => {
          // Compares the objects themselves, so selectedCustomDay has to be the very entry from
          // daysList. A copy with the same id would leave each day unmarked.
          const isChosen = day === selectedCustomDay;
          return (
            <Pressable
              key={day.id}
              {...pressedBySpace}
              accessibilityRole="radio"
              aria-checked={isChosen}
              onPress={() => setCustomDayId(day.id)}
              style={({ pressed }) => [styles.day, isChosen && styles.chosen, pressed && styles.pressed]}
            >
              <Text style={[styles.dayLabel, isChosen && styles.chosenLabel]}>
                {formatBusinessDayOptionLabel(day, todayYmdDevice, t)}
              </Text>
            </Pressable>
          );
        })}
      </ScrollView>
    </Labelled>
  );
}

/**
 * Joins the date with one of four texts, chosen by whether the day is open and whether it is
 * today. An open day with the date 2026-01-15 gets the text for open today if the device's date is
 * 2026-01-15 as well.
 */
function formatBusinessDayOptionLabel(
  { businessDate, isOpen }: ListedDay,
  today: string,
  t: TranslationTable,
) {
  // A comparison of plain text, so both dates must be written in the same format.
  const isToday = businessDate === today;
  const open = isToday ? t.reportBizDayOpenToday : t.reportBizDayOpen;
  const closed = isToday ? t.reportBizDayClosedToday : t.reportBizDayClosed;
  return `${formatBusinessDateLabel(businessDate)} · ${isOpen ? open : closed}`;
}

/**
 * A day is at least 44 high and the list at most 160, so fewer than four days are in view and the
 * rest need scrolling.
 */
const styles = StyleSheet.create({
  picker: { gap: Space[4] },
  range: { gap: Space[2] },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  error: { ...Type.label, color: Colors.badge.error.text },
  hint: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  bold: { fontWeight: FontWeight.bold },
  days: { ...Frame.md, maxHeight: 160 },
  day: { justifyContent: 'center', minHeight: 44, paddingHorizontal: Space[4], paddingVertical: Space[2] },
  chosen: { backgroundColor: Colors.primarySubtle },
  pressed: { opacity: 0.7 },
  dayLabel: { ...Type.bodyMd, color: Colors.textPrimary },
  chosenLabel: { fontWeight: FontWeight.bold, color: Colors.primary },
  period: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.background,
  },
  texts: { flex: 1 },
  scope: { ...Type.caption, color: Colors.textSecondary },
  date: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
});
