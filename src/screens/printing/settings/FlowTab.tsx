/*
 * Lays out the settings for the order of ticket and bill, for selling at the counter, and for
 * sound, offline use and syncing. It holds no state and reads no setting itself: each row is given
 * the name of its setting, and the row components do the rest.
 */
import { RowGroup } from '@/components/RowGroup';
import { DELAYS } from './KotTab';
import { SettingChoice, SettingSwitch } from './SettingRows';

/** The order in which bill and ticket are printed, and how this device sells. */
export function FlowTab() {
  // The first two settings also stand in KotTab under the same names, so they are one value shown
  // in two places. There they are closed while automatic tickets are off; here no row is ever
  // closed. DELAYS comes from KotTab so that both places offer the same seconds.
  return (
    <>
      <RowGroup title="Combined print flow">
        <SettingSwitch
          primary
          name="printKotBeforeBill"
          label="Print KOT before bill"
          hint="Counter checkout — kitchen ticket first"
        />
        <SettingChoice
          name="kotBillDelaySeconds"
          label="KOT → Bill delay"
          hint="Seconds between kitchen ticket and customer bill"
          values={DELAYS}
          unit="s"
        />
      </RowGroup>
      <RowGroup>
        <SettingSwitch
          primary
          name="autoAddItemToCart"
          label="Tap item to add to cart"
          hint="From menu grid"
        />
        <SettingSwitch name="autoOpenCart" label="Open cart automatically" />
        <SettingSwitch name="autoFocusSearch" label="Focus search on open" />
        <SettingSwitch
          name="skipPaymentScreen"
          label="Skip payment screen"
          hint="Fast counters only — test first"
        />
        <SettingSwitch name="directCollect" label="Direct collect" hint="Faster cash / UPI" />
        <SettingSwitch
          name="clearCartAfterPayment"
          label="Clear cart after payment"
          hint="Ready for next customer"
        />
      </RowGroup>
      <RowGroup title="Advanced">
        <SettingSwitch name="soundFeedback" label="Sound feedback" />
        <SettingSwitch name="vibration" label="Vibration" />
        <SettingSwitch name="offlineMode" label="Offline mode" hint="Queue orders when offline" />
        <SettingSwitch name="syncAutomatically" label="Sync automatically" />
      </RowGroup>
    </>
  );
}
