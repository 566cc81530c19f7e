/*
 * Lays out the switches and choices for printing bills, followed by the panel for the restaurant's
 * greeting texts. Each row names the setting it stands for, and this component reads three of them
 * itself to decide which rows are open. "Auto print bill" is the main switch: when it is off, all
 * other rows in the group are closed.
 */
import { RowGroup } from '@/components/RowGroup';
import { BillMessagePresetPanel } from '@/screens/printing/restaurant/BillMessagePresetPanel';
import { useSwitch } from './posSettings';
import { SettingChoice, SettingSwitch } from './SettingRows';

/**
 * The ticket settings in KotTab offer the same numbers, so a change here shows there too.
 */
export const COPIES = [1, 2, 3, 4, 5];

/** How this device prints bills, and the restaurant's texts on them. */
export function BillingTab() {
  const [isOn] = useSwitch('autoPrintBill');
  // A size needs two switches: with automatic printing on and the review QR off, `!isOn ||
  // !hasReviewQr` is true and the QR size is closed, while the logo width depends on its own
  // switch.
  const [hasReviewQr] = useSwitch('printReviewQrOnBill');
  const [hasLogo] = useSwitch('printRestaurantLogo');
  // The greeting panel stands outside the group and is not tied to the main switch.
  return (
    <>
      <RowGroup>
        <SettingSwitch
          primary
          name="autoPrintBill"
          label="Auto print bill"
          hint="Enables automatic printing"
        />
        <SettingSwitch
          name="printOnPayment"
          label="Print after payment"
          hint="Auto print bill after payment (dine-in checkout)"
          disabled={!isOn}
        />
        <SettingSwitch
          name="printOnSave"
          label="Print when order saved"
          hint="If you save without going to payment"
          disabled={!isOn}
        />
        <SettingSwitch
          name="showPrintPreview"
          label="Show preview before printing"
          hint="Pause to review on screen"
          disabled={!isOn}
        />
        <SettingChoice name="billCopies" label="Copies per bill" values={COPIES} disabled={!isOn} />
        <SettingSwitch
          name="printReviewQrOnBill"
          label="Print review QR on bill"
          hint="Footer QR links to feedback (per order or your global QR)"
          disabled={!isOn}
        />
        <SettingSwitch
          name="printRestaurantLogo"
          label="Print restaurant logo"
          hint="Logo at top when configured in restaurant profile"
          disabled={!isOn}
        />
        <SettingChoice
          name="reviewQrSize"
          label="Review QR size"
          values={[48, 56, 64, 72, 80]}
          unit="px"
          disabled={!isOn || !hasReviewQr}
        />
        <SettingChoice
          name="logoWidthPx"
          label="Logo width"
          values={[120, 140, 160, 180]}
          unit="px"
          disabled={!isOn || !hasLogo}
        />
      </RowGroup>
      <BillMessagePresetPanel />
    </>
  );
}
