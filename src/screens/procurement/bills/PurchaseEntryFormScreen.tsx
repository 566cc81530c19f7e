/*
 * Lays out the form for writing a vendor's bill by hand. `useBillForm` holds the typed values, the
 * prices worked out from them and the save; this screen wires them to the inputs. Lines come in
 * from the reorder suggestions or the ingredient picker, both through the same `add`. After any
 * change the amounts are worked out anew on the next render, so the cards and the tax summary
 * follow the typing.
 */
import { Text } from 'react-native';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { FormSection } from '@/components/FormSection';
import { inputsOf } from '@/components/inputsOf';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import { useVendors } from '@/domain/procurement/queries';
import { vendorChoices } from '@/domain/procurement/vendorNames';
import { useTranslation } from '@/i18n';
import { IngredientPicker } from '@/screens/inventory/kit/IngredientPicker';
import { Colors, Type } from '@/theme';
import { ProcurementFormShell } from '../kit/ProcurementFormShell';
import { ReorderSuggestions } from '../kit/ReorderSuggestions';
import { AmountRows, balanceRows } from './AmountRows';
import { BillLineCard } from './BillLineCard';
import { InvoiceFields } from './InvoiceFields';
import { PaymentFields } from './PaymentFields';
import { useBillForm } from './useBillForm';

export function PurchaseEntryFormScreen() {
  const { t } = useTranslation();
  const vendors = useVendors();
  // Gives the hook the vendors' refetch, so that a vendor added on another screen can turn up in
  // the chips here.
  useRefetchOnReturn(vendors.refetch);
  // An empty list while the vendors load or if loading failed. The chips are then hidden, and the
  // bill can still be written with a typed supplier name. The retry button appears just when there
  // is an error and no earlier data to show.
  const known = vendors.data ?? [];
  // The hook gets the vendors because saving may have to look up the name that belongs to a chosen
  // supplier id. `priced` has the same order as the lines, and the cards below find their total by
  // position; sorting or filtering one without the other would show wrong totals.
  const { form, change, ingredients, priced, summary, busy, save } = useBillForm(known);
  // `chosen` goes to the suggestions and the picker, so both know which ingredients the bill
  // already has.
  const { lines, chosen, add } = ingredients;
  // Ties inputs to members of the form by name. The supplier chips don't use it, because one tap
  // there has to set both the id and the name.
  const { field, toggle } = inputsOf(form, change);
  // A purchase between states shows IGST alone, one within a state CGST and SGST. The switch
  // decides which rows appear, not the amounts, so a tax of 0 keeps its row here, unlike on the
  // saved bill.
  const tax = form.isInterState
    ? [{ label: t.peIgst, amount: summary.igst }]
    : [
        { label: t.peCgst, amount: summary.cgst },
        { label: t.peSgst, amount: summary.sgst },
      ];
  return (
    <ProcurementFormShell
      title={t.peCreateTitle}
      subtitle={t.peBillsSub}
      saveLabel={t.peSaveAction}
      saving={busy}
      onSave={save}
    >
      <FormSection title={t.peSupplierLabel}>
        {known.length > 0 && (
          <ChipRow
            accessibilityLabel={t.peSupplierLabel}
            options={vendorChoices(known)}
            value={form.supplierId}
            onChange={(supplierId) =>
              change({ supplierId, supplierName: known.find(({ _id }) => _id === supplierId)?.name ?? '' })
            }
          />
        )}
        {vendors.isError && !vendors.data && (
          <Button label={t.vendorRetry} variant="secondary" onPress={() => void vendors.refetch()} />
        )}
        <TextField label={t.peSupplierPlaceholder} maxLength={200} {...field('supplierName')} />
        <InvoiceFields bill={form} onChange={change} />
        <PaymentFields bill={form} grandTotal={summary.grandTotal} onChange={change} />
        <SwitchRow label={t.peInterState} {...toggle('isInterState')} />
      </FormSection>
      <ReorderSuggestions chosen={chosen} onAdd={add} />
      <FormSection title={t.peLineItemsSection}>
        {lines.length === 0 && (
          <Text style={[Type.body, { color: Colors.textSecondary }]}>{t.peEmptyLines}</Text>
        )}
        {lines.map((line, place) => (
          <BillLineCard
            key={line.itemId}
            line={line}
            total={priced[place]?.total ?? 0}
            onChange={ingredients.change}
            onRemove={ingredients.remove}
          />
        ))}
      </FormSection>
      <IngredientPicker chosen={chosen} onAdd={(material) => add([{ material }])} />
      <FormSection title={t.peTaxSummary}>
        <AmountRows
          rows={[
            { label: t.peTaxable, amount: summary.taxable },
            ...tax,
            { label: t.peGrandTotal, amount: summary.grandTotal, tone: 'total' },
            ...balanceRows(t.peBalanceDue, form.paymentStatus, summary.balanceAmount),
          ]}
        />
      </FormSection>
    </ProcurementFormShell>
  );
}
