/*
 * Puts the reports tab together around one hook that holds the period and its data. The picker and
 * the report both get this state, so a choice in the picker goes through the hook and comes back
 * to both. The screen itself keeps what must outlast a change of period, which is the view of the
 * hours, and whether the download sheet is open.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { Page } from '@/components/Page';
import { useTabletLayout } from '@/components/useTabletLayout';
import { formatBusinessDateLabel } from '@/domain/reports/reportDates';
import { formatMsg, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { useTabScreenHeader } from '@/screens/frame/TabScreenHeader';
import { BorderRadius, Colors, Frame, IconSize, Layout, Space, Type } from '@/theme';
import { DownloadButton } from './DownloadButton';
import { DownloadSheet } from './DownloadSheet';
import { PeriodPicker } from './PeriodPicker';
import { PeriodReport } from './PeriodReport';
import { useReportsScreenStateNative } from './useReportsScreenStateNative';

export function ReportsScreen() {
  const { t } = useTranslation();
  const { isTablet } = useTabletLayout();
  const [showDownloadModal, setShowDownloadModal] = useState(false);
  // Kept here because PeriodReport is mounted anew for another period and would lose it.
  const [hourlyView, setHourlyView] = useState({ isFullDay: false, isTableOpen: false });
  const state = useReportsScreenStateNative();
  const { mode, dash, asked, period, downloadProblem, storeBusinessDate } = state;

  // The time zone is missing until the dashboard is there. The filter drops it then, so no
  // separator is left hanging after the date.
  const subtitles = {
    today: [formatBusinessDateLabel(period.from), dash?.timezone].filter(Boolean).join(' · '),
    custom: t.reportModePickDate,
    range: t.reportModeRange,
  };
  // A reload with data already on screen doesn't count as loading, so the subtitle stays as it is.
  const isLoading = !dash && !state.dashError && !asked.problem;
  // The button can be pressed even if a download isn't possible. The press then gives the reason
  // in a dialog and leaves the sheet closed.
  const openDownload = () => {
    if (downloadProblem) void dialogs.alert(t.reportDownloadModalTitle, t[downloadProblem]);
    else setShowDownloadModal(true);
  };
  useTabScreenHeader('Reports', {
    subtitle: isLoading ? t.reportLoading : subtitles[mode],
    right: <DownloadButton onPress={openDownload} />,
  });

  // The key of the report is text made from the mode and the asked period, so it changes with
  // their contents. A new object with the same contents keeps the report mounted, and with it the
  // chosen hour.
  return (
    <>
      <Page onRefresh={state.refetch} width={760}>
        <View style={[styles.sheet, isTablet ? styles.card : styles.fullWidth]}>
          <PeriodPicker {...state} />
          {state.openRegisterSpansMidnight && (
            <View style={styles.banner}>
              <Icon name="information-circle-outline" size={IconSize.sm} color={AMBER.text} />
              <Text style={styles.bannerText}>
                {formatMsg(t.reportOpenRegisterBanner, { date: formatBusinessDateLabel(storeBusinessDate) })}
              </Text>
            </View>
          )}
          <PeriodReport
            // Another period gets a new report view: the counting amount and the chosen hour start afresh.
            key={JSON.stringify([mode, asked])}
            {...state}
            hourlyView={hourlyView}
            onHourlyView={setHourlyView}
          />
        </View>
      </Page>
      <DownloadSheet open={showDownloadModal} onClose={() => setShowDownloadModal(false)} period={period} />
    </>
  );
}

/**
 * Has to stand above the styles, which read it while the module loads. The component further up
 * reads it when it renders, which is later.
 */
const AMBER = Colors.badge.warning;

const styles = StyleSheet.create({
  sheet: { gap: Space[5], padding: Layout.cardPadding, backgroundColor: Colors.surface },
  card: { ...Frame.lg },
  // Long amounts need the whole width of a phone.
  fullWidth: { marginHorizontal: -Layout.screenPaddingH, marginTop: -Space[4] },
  banner: {
    flexDirection: 'row',
    gap: Space[2],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: AMBER.bg,
  },
  bannerText: { ...Type.label, flex: 1, color: AMBER.text },
});
