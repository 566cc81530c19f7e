/*
 * Lays out the report of a loaded period, from the totals down to the insights. The payment rows
 * and the top items are worked out first against the total revenue, and both go into their own
 * sections and into the insight cards, so these rest on the same figures. The rows by day appear
 * for a range and the shifts where business days are enabled.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { formatReportLongDate } from '@/domain/reports/reportDates';
import type { ReportDashboard, ReportTotals } from '@/domain/reports/types';
import { formatMsg, useTranslation } from '@/i18n';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantDisplayFromUser } from '@/server/session/normalizeAuthUser';
import { Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { formatWholeRupees } from '@/utils/money';
import { readText } from '@/utils/serverValues';
import { DayRows } from './DayRows';
import { DecisionZone } from './DecisionZone';
import { HourlySection, type HourlyView } from './HourlySection';
import { InsightCards } from './InsightCards';
import { businessInsightCards } from './insights';
import { PaymentRows } from './PaymentRows';
import { mergedPaymentRows } from './payments';
import { Section } from './Section';
import { TopSold } from './TopSold';
import type { ReportsState } from './useReportsScreenStateNative';
import { useTopItemsWithShare } from './useTopItemsWithShare';

/**
 * Dash and summary are declared here and not picked from the state, because the report needs both
 * to be present. PeriodReport checks that before it draws this.
 */
interface Props
  extends Pick<ReportsState, 'mode' | 'comparisons' | 'businessDayEnabled' | 'period' | 'headerDateLabel'> {
  dash: ReportDashboard;
  summary: ReportTotals;
  /** The amount from which the revenue first counts up. */
  countFrom: number;
  /**
   * Passed on to the hourly section together with its setter, and not used here.
   */
  hourlyView: HourlyView;
  onHourlyView: (view: HourlyView) => void;
}

export function Report(props: Props) {
  const { t } = useTranslation();
  const { mode, dash, summary, comparisons, businessDayEnabled, period, headerDateLabel } = props;
  const { totalRevenue } = summary;
  const restaurantName = useRestaurantDisplayName();
  const isRange = mode === 'range';
  const payments = mergedPaymentRows(dash.payments, totalRevenue);
  // A hook, so it has to run on each render and must stay above any early return.
  const items = useTopItemsWithShare(dash.topItems, totalRevenue);
  // Needs the payments and items from above, so it comes after them. The translation table goes
  // along because the cards carry finished texts.
  const cards = businessInsightCards(
    { mode, dash, summary, baseline: comparisons.baseline, payments, items },
    t,
  );
  // The heading names a range by its header label and a single day by the long date of the
  // period's start, where start and end need not both be shown.
  return (
    <>
      <DecisionZone mode={mode} summary={summary} comparisons={comparisons} countFrom={props.countFrom} />
      <View style={styles.heading}>
        <Text style={styles.brand}>{t.reportSheetBrand}</Text>
        <Text style={styles.place}>
          {[restaurantName, isRange ? headerDateLabel : formatReportLongDate(period.from)].join(' · ')}
        </Text>
      </View>
      {isRange && (
        <DayRows
          days={dash.perBusinessDay}
          businessDayEnabled={businessDayEnabled}
          timezone={dash.timezone}
        />
      )}
      <HourlySection
        dash={dash}
        revenue={totalRevenue}
        isRange={isRange}
        view={props.hourlyView}
        onView={props.onHourlyView}
      />
      <TopSold items={items} />
      <PaymentRows rows={payments} />
      <Blocks dash={dash} />
      {businessDayEnabled && <Shifts shifts={dash.shifts} />}
      <InsightCards cards={cards} />
    </>
  );
}

/**
 * Takes the first name that isn't empty: the display name worked out from the user, then the
 * user's restaurantName read as text, then a translated default. The || operator matters here,
 * because ?? would stop at an empty string. The user may be missing, and the default then still
 * gives a name if the first step finds none.
 */
function useRestaurantDisplayName(): string {
  const { t } = useTranslation();
  const user = useAuthStore((store) => store.user);
  const { name } = restaurantDisplayFromUser(user);
  return name || readText(user?.restaurantName) || t.reportDefaultKitchen;
}

/**
 * The limit is applied after sorting, so the blocks with the lowest sales are the ones that drop
 * out.
 */
const MOST_BLOCKS = 8;

function Blocks({ dash: { blocks2h, peakBlock } }: { dash: ReportDashboard }) {
  const { t } = useTranslation();
  // The filter makes a new array, so sorting it leaves the dashboard's own order untouched. Totals
  // of 0, 300 and 500 become 500 and 300.
  const busiest = blocks2h.filter(({ total }) => total > 0).sort((one, other) => other.total - one.total);
  // Without a block that has sales, the heading and the note on the peak are left out too.
  if (busiest.length === 0) return null;
  return (
    <Section icon="bar-chart-outline" title={t.reportBlocksTitle} lede={t.reportBlocksLede}>
      <RowGroup>
        {busiest.slice(0, MOST_BLOCKS).map(({ label, total }, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: several rows from the server may have the same label.
          <Row key={place} label={label || '—'} value={formatWholeRupees(total)} />
        ))}
      </RowGroup>
      {peakBlock && peakBlock.total > 0 && (
        <Text style={styles.note}>{formatMsg(t.reportPeakBlock, { label: peakBlock.label })}</Text>
      )}
    </Section>
  );
}

/**
 * Draws nothing without shifts, so no empty heading remains.
 */
function Shifts({ shifts }: Pick<ReportDashboard, 'shifts'>) {
  const { t } = useTranslation();
  if (shifts.length === 0) return null;
  // One shift without an id is enough to show the hint for the whole section.
  const hint = shifts.some(({ shiftId }) => !shiftId) ? t.reportShiftsHint : undefined;
  return (
    <Section icon="people-outline" title={t.reportShiftsTitle} lede={hint}>
      <RowGroup>
        {shifts.map(({ shiftId, label, total }) => (
          <Row key={shiftId} label={label || '—'} value={formatWholeRupees(total)} />
        ))}
      </RowGroup>
    </Section>
  );
}

const styles = StyleSheet.create({
  heading: {
    gap: Space[0.5],
    paddingTop: Space[4],
    borderTopWidth: Layout.divider,
    borderColor: Colors.divider,
  },
  brand: { ...Type.label, color: Colors.textSecondary },
  place: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  note: { ...Type.label, color: Colors.textSecondary },
});
