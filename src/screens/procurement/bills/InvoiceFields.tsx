/*
 * Edits the invoice number and date of a bill as plain text, with the state kept by the parent;
 * the date's format is a placeholder and isn't checked here.
 */
import { FieldRow } from '@/components/FieldRow';
import { inputsOf } from '@/components/inputsOf';
import { TextField } from '@/components/TextField';
import type { BillHead } from '@/domain/procurement/billForm';
import { useTranslation } from '@/i18n';

interface Props {
  bill: BillHead;
  /**
   * Gets the changed members alone, so the parent has to merge them into the bill.
   */
  onChange: (part: Partial<BillHead>) => void;
}

export function InvoiceFields({ bill, onChange }: Props) {
  const { t } = useTranslation();
  const { field } = inputsOf(bill, onChange);
  return (
    <FieldRow>
      <TextField
        label={t.peInvoicePlaceholder}
        maxLength={60}
        autoCapitalize="characters"
        {...field('invoiceNumber')}
      />
      <TextField label={t.peInvoiceDate} placeholder="YYYY-MM-DD" maxLength={40} {...field('invoiceDate')} />
    </FieldRow>
  );
}
