/*
 * Collects a vendor and a list of ingredients with quantities, and creates a purchase order from
 * them. Ingredients come from the suggestions or the picker, and both add to the same lines.
 * Saving checks the lines, writes the order, leaves the form and then offers to send the order by
 * WhatsApp. The vendor is optional, and the quantities typed are converted to stock units on
 * saving.
 */
import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useState } from 'react';
import { Text } from 'react-native';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { FormSection } from '@/components/FormSection';
import { useLeaveQuestion } from '@/components/useLeaveQuestion';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import { useWrite } from '@/components/useWrite';
import { createOrder, sendOrder } from '@/domain/procurement/changes';
import { useVendors } from '@/domain/procurement/queries';
import {
  buildPurchaseOrderWhatsAppMessage,
  sharePurchaseOrderOnWhatsApp,
} from '@/domain/procurement/vendorMessages';
import { restaurantDisplayName, vendorChoices } from '@/domain/procurement/vendorNames';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import { IngredientPicker } from '@/screens/inventory/kit/IngredientPicker';
import { useIngredientLines } from '@/screens/inventory/kit/useIngredientLines';
import type { AppStackParamList } from '@/screens/routes';
import { useAuthStore } from '@/server/session/authStore';
import { Colors, Type } from '@/theme';
import { ProcurementFormShell } from '../kit/ProcurementFormShell';
import { ReorderSuggestions } from '../kit/ReorderSuggestions';
import { DraftLineCard } from './DraftLineCard';
import { draftLineOf, lineBaseQuantity, type PurchaseOrderDraftLine } from './draftLines';

/**
 * Tells the shared hook for ingredient lines how to identify and build a line of this form. It
 * stands outside the component so that it is the same object in each render.
 */
const draftLine = {
  idOf: ({ materialId }: PurchaseOrderDraftLine) => materialId,
  lineOf: draftLineOf,
};

/** Writes an order to a vendor. Prices come with the goods. */
export function PurchaseOrderFormScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation<NativeStackNavigationProp<AppStackParamList>>();
  const vendors = useVendors();
  // The vendor form opens from here, so the list is fetched again on return and a vendor added
  // there can be chosen.
  useRefetchOnReturn(vendors.refetch);
  // An empty string stands for no vendor. It is the value of the first chip, and is turned into
  // null when the order is written.
  const [vendorId, setVendorId] = useState('');
  // `chosen` goes to the suggestions and to the picker alike, so an ingredient added in one shows
  // as taken in the other.
  const { lines, chosen, isDeleted, add, change, remove } = useIngredientLines(draftLine);
  const { busy, write } = useWrite();
  // Watches the vendor and the lines, which are all that the user can enter here. Both ways out
  // after saving go through `leaveSaved`.
  const leaveSaved = useLeaveQuestion({ vendorId, lines }, busy);

  // Checks before it writes, and stops at the first problem with a message, leaving the form as it
  // was.
  const save = async () => {
    // An unreadable quantity stops the save and names its ingredient. Dropping the line instead
    // would order less than the user typed in.
    const unreadable = lines.find((line) => lineBaseQuantity(line) === null);
    if (unreadable) return dialogs.alert(t.menuAlertTitle, `${unreadable.name}: ${t.wastageQtyRequired}`);
    // Replaces the typed text with the number in stock units and drops lines of 0. Quantities of
    // 2, 0 and 5 give two lines to order; null can't occur here after the check above.
    const ordered = lines.flatMap((line) => {
      const orderedQuantity = lineBaseQuantity(line);
      return orderedQuantity ? [{ ...line, orderedQuantity }] : [];
    });
    // Catches both a form without lines and one where each quantity is 0.
    if (ordered.length === 0) return dialogs.alert(t.menuAlertTitle, t.poLineRequired);
    return write({
      body: {
        vendorId: vendorId || null,
        items: ordered.map(({ materialId, orderedQuantity, unit }) => ({
          ingredientId: materialId,
          orderedQuantity,
          unit,
        })),
      },
      send: createOrder,
      title: t.menuAlertTitle,
      failed: t.poSaveFailed,
      done: t.poCreated,
      onDone: (purchaseOrderId) => {
        // Without an id the order still waits for the network: there is nothing yet to send to the vendor.
        if (!purchaseOrderId) return leaveSaved(navigation.goBack);
        // Leave the form before asking: behind the question it could create the order a second time.
        leaveSaved(() => navigation.replace('PurchaseOrderDetail', { purchaseOrderId }));
        // Not awaited, so the save counts as finished while the question is still open.
        void offerToSend(purchaseOrderId, ordered);
      },
    });
  };

  // Runs after the form has been left, so it works with the vendor and the list from the render in
  // which the order was saved. `ordered` is the same list that was written, so the message and the
  // order name the same quantities.
  const offerToSend = async (
    purchaseOrderId: string,
    ordered: readonly { name: string; unit: string; orderedQuantity: number }[],
  ) => {
    const answers = { cancel: t.poSkipWhatsApp, confirm: t.poSendWhatsApp };
    if (!(await userConfirms(t.poCreated, t.poCreatedWhatsAppPrompt, answers))) return;
    // Without a vendor, or if it is not in the list, the message goes out with an empty name and
    // no phone number.
    const vendor = vendors.data?.find(({ _id }) => _id === vendorId);
    const message = buildPurchaseOrderWhatsAppMessage({
      vendorName: vendor?.name ?? '',
      restaurantName: restaurantDisplayName(useAuthStore.getState().user),
      poId: purchaseOrderId,
      lines: ordered,
    });
    // If this fails, the order stays a draft, and its page offers to send it.
    if (await sharePurchaseOrderOnWhatsApp(message, vendor?.phone)) {
      // Nobody waits for this function, so a failure that was not caught here would end as an
      // unhandled rejection.
      await sendOrder(purchaseOrderId).catch(() => undefined);
    }
  };

  return (
    <ProcurementFormShell
      title={t.poCreateTitle}
      subtitle={t.poListSubtitle}
      saveLabel={t.poCreateAction}
      saving={busy}
      onSave={() => void save()}
    >
      <FormSection title={t.poVendorLabel}>
        <ChipRow
          accessibilityLabel={t.poVendorLabel}
          options={[{ value: '', label: t.poNoVendor }, ...vendorChoices(vendors.data ?? [])]}
          value={vendorId}
          onChange={setVendorId}
        />
        {vendors.isError && !vendors.data && (
          <Button label={t.vendorRetry} variant="secondary" onPress={() => void vendors.refetch()} />
        )}
        <Button
          label={t.poAddVendor}
          variant="ghost"
          size="sm"
          onPress={() => navigation.navigate('VendorForm')}
        />
      </FormSection>
      <ReorderSuggestions chosen={chosen} onAdd={add} />
      <FormSection title={t.poLineItemsSection}>
        {lines.length === 0 && (
          <Text style={[Type.body, { color: Colors.textSecondary }]}>{t.poEmptyLines}</Text>
        )}
        {lines.map((line) => (
          <DraftLineCard
            key={line.materialId}
            line={line}
            isDeleted={isDeleted(line.materialId)}
            onChange={change}
            onRemove={remove}
          />
        ))}
      </FormSection>
      <IngredientPicker chosen={chosen} onAdd={(material) => add([{ material }])} />
    </ProcurementFormShell>
  );
}
