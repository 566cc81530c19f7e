/*
 * Holds a purchase bill while it is written, prices it and saves it. The head lives in `form` and
 * the lines in `useIngredientLines`, with numbers kept as typed text. Line prices and the summary
 * are derived from both on each render and never stored, so they can't fall behind. `save` checks
 * the input first, then sends the same derived figures that the screen shows, and leaves the form
 * once the write is done.
 */
import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useState } from 'react';
import { useLeaveQuestion } from '@/components/useLeaveQuestion';
import { useWrite } from '@/components/useWrite';
import { exactNumber } from '@/domain/inventory/quantities';
import { materialDisplayName } from '@/domain/inventory/stockRules';
import type { RawMaterial } from '@/domain/inventory/types';
import {
  type BillHead,
  billSummary,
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
import { useIngredientLines } from '@/screens/inventory/kit/useIngredientLines';
import type { AppStackParamList } from '@/screens/routes';

export interface BillForm extends BillHead {
  supplierId: string;
  supplierName: string;
}

/**
 * Tells the shared line list how to identify a bill line and how to make one from an ingredient.
 * It stands outside the hook, so it is the same object on each render.
 */
const billLine = {
  idOf: ({ itemId }: TypedBillLine) => itemId,
  // Numbers become text because the fields edit text. Without a suggested quantity a line starts
  // at 1; the price starts at the ingredient's cost per unit and GST at 5 percent.
  lineOf: (material: RawMaterial, suggestedQuantity = 1): TypedBillLine => ({
    itemId: material._id,
    itemName: materialDisplayName(material),
    unit: material.unit || 'kg',
    qty: exactNumber(suggestedQuantity),
    purchasePrice: exactNumber(material.costPerUnit),
    gstPct: '5',
  }),
};

/** A vendor's bill that is written by hand. It leaves the stock as it is. */
export function useBillForm(vendors: readonly Vendor[]) {
  const { t } = useTranslation();
  const navigation = useNavigation<NativeStackNavigationProp<AppStackParamList>>();
  const { busy, write } = useWrite();
  const [form, setForm] = useState<BillForm>(() => ({ ...newBillHead(), supplierId: '', supplierName: '' }));
  const ingredients = useIngredientLines(billLine);
  const { lines } = ingredients;
  // Gets what the user has typed and whether a save is running. The function it returns wraps the
  // navigation after a successful save.
  const leaveSaved = useLeaveQuestion({ form, lines }, busy);

  // One priced line for each typed line, in the same order; the screen pairs them by index.
  const priced = lines.map((line) => pricedLine(line, form.isInterState));
  const summary = billSummary(priced, form);

  const save = () => {
    const { supplierId, invoiceDate, purchaseType, paymentStatus, isInterState } = form;
    // A typed name wins over the vendor's. If it is blank or just spaces, the name of the chosen
    // vendor is used, and if that vendor isn't in the list it stays empty.
    const supplierName =
      form.supplierName.trim() || (vendors.find(({ _id }) => _id === supplierId)?.name ?? '');
    // Lines with a quantity of 0 are left out of the bill without an error. If none remain, the
    // check below asks for a line.
    const items = priced.filter(({ qty }) => qty > 0);
    // The first fault wins and is the one shown. Unreadable numbers come before the empty-list
    // check, so a mistyped quantity is reported as such and not as a missing line. A supplier id
    // without a name is enough to pass.
    const fault =
      (!supplierName && !supplierId && t.peSupplierRequired) ||
      unreadable(lines, form, t) ||
      (items.length === 0 && t.peLineRequired);
    if (fault) return void dialogs.alert(t.menuAlertTitle, fault);
    const invoiceNumber = form.invoiceNumber.trim();
    // Spreading an empty string adds nothing, so `supplierId` and `invoiceNumber` are absent from
    // the body when blank instead of being sent as "".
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
      // The id can be missing, and then there is no bill to open, so the form just goes back. With
      // an id, `replace` puts the bill in the form's place, so going back from it doesn't return
      // to the finished form.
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
    // Merges into the latest state, not the one of this render, so two changes in a row don't undo
    // each other.
    change: (part: Partial<BillForm>) => setForm((before) => ({ ...before, ...part })),
    ingredients,
    priced,
    summary,
    busy,
    save,
  };
}

/** The fields of a line; `value` is null where the text is no number. */
export const billFields = (line: TypedBillLine, t: TranslationTable) =>
  [
    { name: 'qty', label: t.peQtyLabel, value: readAmount(line.qty, line.unit) },
    { name: 'purchasePrice', label: t.pePriceLabel, value: readAmount(line.purchasePrice) },
    { name: 'gstPct', label: t.peGstLabel, value: readGst(line.gstPct) },
  ] as const;

/** The first field that holds no number. Saved as 0, it would be missing from the bill unnoticed. */
function unreadable(
  lines: readonly TypedBillLine[],
  { paymentStatus, paidAmount }: BillHead,
  t: TranslationTable,
): string | null {
  // The item's name goes before the label, so the message tells which of several lines is meant.
  const fields = lines.flatMap((line) =>
    billFields(line, t).map(({ label, value }) => ({ value, field: `${line.itemName}, ${label}` })),
  );
  // The amount paid is typed just for a partly paid bill. For other statuses its field is hidden,
  // and a fault there would block saving with nothing to correct.
  if (paymentStatus === 'Partial') fields.push({ value: readAmount(paidAmount), field: t.pePaidAmount });
  // Compares with null, not falsiness: a typed 0 is a number and passes.
  const wrong = fields.find(({ value }) => value === null);
  return wrong ? formatMsg(t.peNumberWanted, { field: wrong.field }) : null;
}
