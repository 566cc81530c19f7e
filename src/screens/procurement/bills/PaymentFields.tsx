/*
 * Edits how a bill is paid: the purchase type, the payment status and, for a partly paid bill, the
 * amount paid. The parent owns the bill and merges the parts it gets. The type is written as
 * chosen, while a new status passes through `paymentChosen` with the grand total, which returns
 * the part to merge.
 */
import { ChipRow } from '@/components/ChipRow';
import { inputsOf } from '@/components/inputsOf';
import { Labelled } from '@/components/Labelled';
import { TextField } from '@/components/TextField';
import { type BillHead, paymentChosen } from '@/domain/procurement/billForm';
import { useTranslation } from '@/i18n';

const TYPES = [
  { value: 'Credit', label: 'Credit' },
  { value: 'Cash', label: 'Cash' },
] as const;

/**
 * The values are compared as strings: "Partial" opens the amount field below, and `useBillForm`
 * checks that amount for the same status.
 */
const STATUSES = [
  { value: 'Unpaid', label: 'Unpaid' },
  { value: 'Paid', label: 'Paid' },
  { value: 'Partial', label: 'Partial' },
] as const;

interface Props {
  bill: BillHead;
  /**
   * Used at the moment a status is tapped. A total that changes later doesn't call `paymentChosen`
   * again from here.
   */
  grandTotal: number;
  onChange: (part: Partial<BillHead>) => void;
}

export function PaymentFields({ bill, grandTotal, onChange }: Props) {
  const { t } = useTranslation();
  const { field, choice } = inputsOf(bill, onChange);
  return (
    <>
      <Labelled label={t.pePurchaseType}>
        <ChipRow wrap accessibilityLabel={t.pePurchaseType} options={TYPES} {...choice('purchaseType')} />
      </Labelled>
      <Labelled label={t.pePaymentStatus}>
        <ChipRow
          wrap
          accessibilityLabel={t.pePaymentStatus}
          options={STATUSES}
          value={bill.paymentStatus}
          onChange={(paymentStatus) => onChange(paymentChosen(paymentStatus, grandTotal))}
        />
      </Labelled>
      {bill.paymentStatus === 'Partial' && (
        <TextField
          label={t.pePaidAmount}
          placeholder="0"
          keyboardType="decimal-pad"
          selectTextOnFocus
          maxLength={20}
          {...field('paidAmount')}
        />
      )}
    </>
  );
}
