/*
 * Shows one saved purchase bill and shares it as a PDF. The route's id selects the entry, and
 * `Loaded` hands it to `Bill` once it is there. The outer screen owns the query and the share job
 * because two buttons start that job, one in the header and one in the hero card. `Bill` works out
 * badge, taxes and payments from the entry and keeps no state of its own.
 */
import { useRoute } from '@react-navigation/native';
import { Button } from '@/components/Button';
import { FormSection } from '@/components/FormSection';
import { HeaderButton } from '@/components/HeaderButton';
import { Icon } from '@/components/Icon';
import { Loaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { Pill } from '@/components/Pill';
import { useScreenHeader } from '@/components/ScreenHeader';
import { useOneJob } from '@/components/useOneJob';
import { exactNumber } from '@/domain/inventory/quantities';
import { formatInr, formatUnitPrice, purchaseEntryGrandTotal } from '@/domain/procurement/amounts';
import { formatTypedDate } from '@/domain/procurement/dates';
import { usePurchaseEntry } from '@/domain/procurement/queries';
import { sharePurchaseBillPdf } from '@/domain/procurement/shareDocuments';
import type { PurchaseEntryLine, SavedPurchaseEntry } from '@/domain/procurement/types';
import { useTranslation } from '@/i18n';
import { InventoryHeroCard } from '@/screens/inventory/kit/InventoryHeroCard';
import { InventoryLineCard } from '@/screens/inventory/kit/InventoryLineCard';
import type { ScreenRoute } from '@/screens/routes';
import { Colors, IconSize } from '@/theme';
import { type AmountRow, AmountRows } from './AmountRows';

export function PurchaseEntryDetailScreen() {
  const { t } = useTranslation();
  const entry = usePurchaseEntry(useRoute<ScreenRoute<'PurchaseEntryDetail'>>().params.purchaseEntryId);
  // One job for both buttons: while it runs, the header's is disabled and the hero card's shows it
  // as loading.
  const { job, run } = useOneJob();
  const isBusy = job !== null;
  const bill = entry.data;
  const share = () => {
    // The header button exists before the bill does, so sharing does nothing until there is data.
    if (bill) void run('pdf', () => sharePurchaseBillPdf(bill));
  };
  // Called outside `Loaded`, so the title and the disabled button are there while the bill still
  // loads.
  useScreenHeader({
    title: t.peDetailTitle,
    right: (
      <HeaderButton
        icon="download-outline"
        label={t.pdfDownloadBill}
        disabled={!bill || isBusy}
        onPress={share}
      />
    ),
  });
  return (
    <Loaded load={entry} loading={t.peLoading}>
      {(known) => <Bill bill={known} isSharing={isBusy} onShare={share} onRefresh={entry.refetch} />}
    </Loaded>
  );
}

interface Props {
  bill: SavedPurchaseEntry;
  isSharing: boolean;
  onShare: () => void;
  /**
   * Refetches the entry; the page calls it on a refresh by the user.
   */
  onRefresh: () => unknown;
}

function Bill({ bill, isSharing, onShare, onRefresh }: Props) {
  const { t } = useTranslation();
  const { supplierName, paymentStatus, items, summary } = bill;
  // "Unpaid", an empty status and one that isn't known here have no entry in `badges` and get the
  // neutral colours. The pill's label falls back to "Unpaid" just for an empty status.
  const { bg, text } = badges[paymentStatus] ?? Colors.badge.neutral;
  // Candidates for the tax rows. The list below drops those without an amount, so a bill with CGST
  // 9, SGST 9 and IGST 0 shows two rows.
  const taxes: AmountRow[] = [
    { label: t.peCgst, amount: summary.cgst },
    { label: t.peSgst, amount: summary.sgst },
    { label: t.peIgst, amount: summary.igst },
  ];
  // Filtered in the same way: a bill with nothing paid shows no paid row, and one with nothing
  // left to pay shows no balance row.
  const payments: AmountRow[] = [
    { label: t.pePaidAmount, amount: summary.paidAmount },
    { label: t.peBalanceDue, amount: summary.balanceAmount, tone: 'warning' },
  ];
  // Applied to taxes and payments, not to the taxable amount or the grand total, which stay even
  // at 0. Negative amounts are dropped as well.
  const isThere = ({ amount }: AmountRow) => amount > 0;
  return (
    <Page onRefresh={onRefresh}>
      <InventoryHeroCard
        title={supplierName}
        badge={<Pill label={paymentStatus || 'Unpaid'} look={{ bg, fg: text }} />}
        meta={metaOf(bill, t.peNoInvoice)}
        amount={`₹${formatInr(purchaseEntryGrandTotal(bill))}`}
        footer={
          <Button
            label={t.pdfDownloadBill}
            variant="secondary"
            loading={isSharing}
            leftIcon={<Icon name="download-outline" size={IconSize.sm} color={Colors.primary} />}
            onPress={onShare}
          />
        }
      />
      <FormSection title={t.peLineItemsSection}>
        {items.map((item, place) => (
          <InventoryLineCard
            // biome-ignore lint/suspicious/noArrayIndexKey: a bill keeps its lines, and may name an ingredient twice
            key={place}
            title={item.itemName}
            meta={lineMeta(item)}
            amount={`₹${formatInr(item.total || item.taxable)}`}
          />
        ))}
      </FormSection>
      <FormSection title={t.peTaxSummary}>
        <AmountRows
          rows={[
            { label: t.peTaxable, amount: summary.taxable },
            ...taxes.filter(isThere),
            { label: t.peGrandTotal, amount: purchaseEntryGrandTotal(bill), tone: 'total' },
            ...payments.filter(isThere),
          ]}
        />
      </FormSection>
    </Page>
  );
}

const { success, warning } = Colors.badge;
/**
 * Keyed by plain string, because the lookup has to bear a status that isn't listed; the `??` in
 * `Bill` covers that case.
 */
const badges: Record<string, { bg: string; text: string }> = { Paid: success, Partial: warning };

/**
 * `none` is the text that stands in for a missing invoice number, passed in because translations
 * come from a hook in the component.
 */
function metaOf(
  { invoiceNumber, invoiceDate, purchaseType, gstin }: SavedPurchaseEntry,
  none: string,
): string {
  // An empty date or purchase type is filtered out before joining, so no separator is left
  // dangling: number A12, no date and type Credit give "#A12 · Credit". The first place is filled
  // by `none` if there is no number.
  const first = [
    invoiceNumber ? `#${invoiceNumber}` : none,
    invoiceDate && formatTypedDate(invoiceDate),
    purchaseType,
  ];
  // The GSTIN goes on a second line, and without one there is no line break either.
  return `${first.filter(Boolean).join(' · ')}${gstin ? `\nGSTIN: ${gstin}` : ''}`;
}

/**
 * Quantity, unit and unit price, then the GST rate; a rate of 0 leaves its part out, separator
 * included.
 */
const lineMeta = ({ qty, unit, purchasePrice, gstPct }: PurchaseEntryLine): string =>
  `${exactNumber(qty)} ${unit} × ${formatUnitPrice(purchasePrice)}${gstPct ? ` · GST ${exactNumber(gstPct)}%` : ''}`;
