/*
 * Offers the report of a period as PDF or Excel. Both rows run the same download with another
 * format, through one shared job hook. A good result closes the sheet and shows a toast with the
 * file's name and size; a failed one shows an alert.
 */
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { OptionRow } from '@/components/OptionRow';
import { useOneJob } from '@/components/useOneJob';
import { showToastDone } from '@/domain/notifications/toastStore';
import { downloadReport, type ReportFormat, type ReportPeriod } from '@/domain/reports/reportDownload';
import { formatMsg, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';

interface Props {
  open: boolean;
  onClose: () => void;
  period: ReportPeriod;
}

/** Creates the report as a file and hands it to another app. A download goes on when the sheet is closed. */
export function DownloadSheet({ open, onClose, period }: Props) {
  const { t } = useTranslation();
  const { buttonOf } = useOneJob<ReportFormat>();

  const download = async (format: ReportFormat) => {
    const texts = { dialogTitle: t.reportDownloadBtn, noReport: t.reportDownloadNoReport };
    const file = await downloadReport(period, format, texts);
    // A failure doesn't close the sheet, so the user can try again or take the other format.
    if (!file.ok) return void dialogs.alert(t.reportDownloadFailedTitle, file.message);
    // May run after the user has already closed the sheet, so onClose has to bear a second call.
    onClose();
    const { filename: name, bytes } = file;
    const subtitle = formatMsg(t.reportToastReadySub, { name, bytes });
    showToastDone({ title: t.reportToastReadyTitle, subtitle, durationMs: 3_200 });
  };

  return (
    <BottomSheet
      open={open}
      onClose={onClose}
      title={t.reportDownloadModalTitle}
      footer={<Button variant="secondary" label={t.cancel} onPress={onClose} fullWidth />}
    >
      <OptionRow
        icon="document-text-outline"
        label={t.reportDownloadPdf}
        {...buttonOf('pdf', () => download('pdf'))}
      />
      <OptionRow
        icon="grid-outline"
        label={t.reportDownloadExcel}
        {...buttonOf('excel', () => download('excel'))}
      />
    </BottomSheet>
  );
}
