import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useState } from 'react';
import { useLeaveQuestion } from '@/components/useLeaveQuestion';
import { useWrite } from '@/components/useWrite';
import { exactNumber } from '@/domain/inventory/quantities';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import type { RawMaterial } from '@/domain/inventory/types';
import { summarizeEntry } from '@/domain/procurement/amounts';
import {
  type BillHead,
  newBillHead,
  pricedLine,
  readAmount,
  readGst,
  type TypedBillLine,
} from '@/domain/procurement/billForm';
import { createEntry } from '@/domain/procurement/changes';
import type { PurchaseEntry, Vendor } from '@/domain/procurement/types';
import { formatMsg, type TranslationTable, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { isSecondTap } from '@/platform/secondTap';
import type { AppStackParamList } from '@/screens/routes';

export interface BillForm extends BillHead {
  supplierId: string;
  supplierName: string;
}

const billLineOf = (material: RawMaterial, suggested: number): TypedBillLine => ({
  itemId: material._id,
  itemName: materialDisplayName(material),
  unit: material.unit || 'kg',
  qty: exactNumber(suggested > 0 ? suggested : 1),
  purchasePrice: exactNumber(material.costPerUnit),
  gstPct: '5',
});

/** A vendor's bill that is written by hand. It leaves the stock as it is. */
export function useBillForm(vendors: readonly Vendor[]) {
  const { t } = useTranslation();
  const navigation = useNavigation<NativeStackNavigationProp<AppStackParamList>>();
  const { busy, write } = useWrite();
  const [form, setForm] = useState<BillForm>(() => ({ ...newBillHead(), supplierId: '', supplierName: '' }));
  /** The newest first. */
  const [lines, setLines] = useState<readonly TypedBillLine[]>([]);
  const leaveSaved = useLeaveQuestion({ form, lines }, busy);

  const priced = lines.map((line) => pricedLine(line, form.isInterState));
  const summary = summarizeEntry(priced, form.paymentStatus, readAmount(form.paidAmount) ?? 0);

  const add = (added: readonly { material: RawMaterial; suggestedQuantity?: number }[]) =>
    setLines((before) => {
      const known = new Set(before.map(({ itemId }) => itemId));
      const fresh = added.filter(({ material }) => !known.has(material._id));
      const first = fresh.map(({ material, suggestedQuantity = 0 }) =>
        billLineOf(material, suggestedQuantity),
      );
      return [...first.reverse(), ...before];
    });

  const save = () => {
    const { supplierId, invoiceDate, purchaseType, paymentStatus, isInterState } = form;
    const supplierName =
      form.supplierName.trim() || (vendors.find(({ _id }) => _id === supplierId)?.name ?? '');
    const items = priced.filter(({ qty }) => qty > 0);
    const fault =
      (!supplierName && !supplierId && t.peSupplierRequired) ||
      unreadable(lines, form, t) ||
      (items.length === 0 && t.peLineRequired);
    if (fault) return void dialogs.alert(t.menuAlertTitle, fault);
    const invoiceNumber = form.invoiceNumber.trim();
    const body: PurchaseEntry = {
      ...(supplierId && { supplierId }),
      supplierName,
      ...(invoiceNumber && { invoiceNumber }),
      ...{ invoiceDate, purchaseType, paymentStatus, isInterState },
      ...{ items, summary, paidAmount: summary.paidAmount },
    };
    void write({
      body,
      send: createEntry,
      title: t.menuAlertTitle,
      failed: t.peSaveFailed,
      done: { title: t.peSaved, subtitle: t.peStockUnchanged },
      onDone: (purchaseEntryId) =>
        leaveSaved(() =>
          purchaseEntryId
            ? navigation.replace('PurchaseEntryDetail', { purchaseEntryId })
            : navigation.goBack(),
        ),
    });
  };

  return {
    form,
    change: (part: Partial<BillForm>) => setForm((before) => ({ ...before, ...part })),
    lines,
    priced,
    summary,
    add,
    changeLine: (itemId: string, part: Partial<TypedBillLine>) =>
      setLines((before) => before.map((line) => (line.itemId === itemId ? { ...line, ...part } : line))),
    removeLine: (itemId: string) => {
      // The second tap of a double tap would remove the next line, which has moved up under the finger.
      if (!isSecondTap()) setLines((before) => before.filter((line) => line.itemId !== itemId));
    },
    busy,
    save,
  };
}

/** The first field that holds no number. Saved as 0, it would be missing from the bill unnoticed. */
function unreadable(
  lines: readonly TypedBillLine[],
  { paymentStatus, paidAmount }: BillHead,
  t: TranslationTable,
): string | null {
  const fields = lines.flatMap(({ itemName, unit, qty, purchasePrice, gstPct }) => [
    { value: readAmount(qty, unit), field: `${itemName}, ${t.peQtyLabel}` },
    { value: readAmount(purchasePrice), field: `${itemName}, ${t.pePriceLabel}` },
    { value: readGst(gstPct), field: `${itemName}, ${t.peGstLabel}` },
  ]);
  if (paymentStatus === 'Partial') fields.push({ value: readAmount(paidAmount), field: t.pePaidAmount });
  const wrong = fields.find(({ value }) => value === null);
  return wrong ? formatMsg(t.peNumberWanted, { field: wrong.field }) : null;
}
