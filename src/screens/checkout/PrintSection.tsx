/*
 * Gathers what the printing card needs from the settings, the print store, the next bill number,
 * the session and the printer permission, and draws the card with it. Changes of the two switches
 * go back through `onChange` as a partial choice that holds just the changed field.
 */
import { billingSettingsFromUser } from '@/domain/billing/billingSettings';
import { previewInvoiceNumber } from '@/domain/billing/invoiceNumber';
import { useNextBillNumberStore } from '@/domain/checkout/billNumbers';
import { type SalePrints, useSalePrintStore } from '@/domain/checkout/salePapers';
import type { SaleChoices } from '@/domain/checkout/types';
import { resolveBillingAddress, resolveKitchenAddress } from '@/domain/printers/choice';
import { needsPermission } from '@/domain/printers/permission';
import { usePrinterPermission } from '@/domain/printers/usePrinterPermission';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { useAuthStore } from '@/server/session/authStore';
import { PrintPreferencesCard } from './PrintPreferencesCard';

interface Props {
  choices: SaleChoices;
  onChange: (part: Partial<SaleChoices>) => void;
  isDraftPrinting: boolean;
  onAdvancedPress: () => void;
}

/**
 * A draft print has no entry in the sale's print store, so this fixed one shows a single KOT under
 * way. It wins over whatever the store says.
 */
const DRAFT: SalePrints = { papers: ['KOT'], stage: 'kot' };

/**
 * A printer that is not resolved counts as "no": with a network printer for bills and null for the
 * kitchen the result is false, and the card gets the real permission status.
 */
const usesNetworkOnly = () =>
  [resolveBillingAddress(), resolveKitchenAddress()].every(
    (address) => address !== null && !needsPermission(address),
  );

/** The papers of this sale, with what the device knows about printing. */
export function PrintSection({ choices, onChange, isDraftPrinting, onAdvancedPress }: Props) {
  const printKotBeforeBill = usePosSettingsStore((settings) => settings.printKotBeforeBill);
  const kotBillDelaySeconds = usePosSettingsStore((settings) => settings.kotBillDelaySeconds);
  const salePrints = useSalePrintStore();
  // While this is null or undefined, the card shows a number worked out from the user's billing
  // settings instead.
  const nextNumber = useNextBillNumberStore(({ number }) => number);
  const user = useAuthStore((session) => session.user);
  const { status, loading, grantAccess, openSettings } = usePrinterPermission();

  // A sale that is paid later shows no invoice number at all, not even the preview.
  const isPaidLater = choices.paymentMethod === 'pay_later';
  return (
    <PrintPreferencesCard
      printBill={choices.printBill}
      printKot={choices.printKot}
      onPrintBillChange={(printBill) => onChange({ printBill })}
      onPrintKotChange={(printKot) => onChange({ printKot })}
      order={{ printKotBeforeBill, kotBillDelaySeconds }}
      invoicePreview={
        isPaidLater ? undefined : (nextNumber ?? previewInvoiceNumber(billingSettingsFromUser(user)))
      }
      progress={isDraftPrinting ? DRAFT : salePrints.stage === 'idle' ? null : salePrints}
      permission={loading || usesNetworkOnly() ? 'unavailable' : status}
      onGrantPrinterAccess={() => void grantAccess()}
      onOpenPrinterSettings={() => void openSettings()}
      onAdvancedPress={onAdvancedPress}
    />
  );
}
