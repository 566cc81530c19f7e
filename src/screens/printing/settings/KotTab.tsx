/*
 * Lays out the settings for kitchen tickets, followed by the panel for the quick notes. Automatic
 * printing has two sources, the setting of this device and the switch for guest orders, which are
 * shown as one switch. Its state also decides whether the rows below it are open.
 */
import { RowGroup } from '@/components/RowGroup';
import { SwitchRow } from '@/components/SwitchRow';
import { setAutoPrintKotForAll } from '@/domain/printing/tickets';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { KotQuickTextsPanel } from '@/screens/printing/restaurant/KotQuickTextsPanel';
import { useGuestTicketSwitch } from '@/screens/tables/useGuestTicketSwitch';
import { COPIES } from './BillingTab';
import { SettingChoice, SettingSwitch } from './SettingRows';

/**
 * Seconds, shared with FlowTab, which shows the same setting.
 */
export const DELAYS = [0, 1, 2, 3, 5, 10];

/** How kitchen tickets are printed, and the ready-made notes on them. */
export function KotTab() {
  const { isOn: isOnForGuests, hasTickets } = useGuestTicketSwitch();
  const isOnForTill = usePosSettingsStore((settings) => settings.autoPrintKot);
  // On if either source is on. With the till off and guests on, the switch shows on, and the next
  // tap passes false to setAutoPrintKotForAll.
  const isOn = isOnForTill || isOnForGuests;
  // The detail rows need both tickets and automatic printing. "Enable KOT" has no such condition,
  // so it can still be reached when everything below it is closed.
  const disabled = !hasTickets || !isOn;
  return (
    <>
      <RowGroup>
        <SettingSwitch primary name="kotEnabled" label="Enable KOT" hint="Kitchen order tickets" />
        <SwitchRow
          label="Auto print KOT"
          hint="Print tickets without extra taps"
          value={isOn}
          onValueChange={setAutoPrintKotForAll}
          disabled={!hasTickets}
        />
        <SettingSwitch
          name="printKotOnItemAdd"
          label="Print on item added"
          hint="For very busy kitchens"
          disabled={disabled}
        />
        <SettingSwitch
          name="printKotOnOrderSave"
          label="Print when order saved or paid"
          hint="One ticket at order completion"
          disabled={disabled}
        />
        <SettingChoice name="kotCopies" label="KOT copies" values={COPIES} disabled={disabled} />
        <SettingSwitch
          name="printKotBeforeBill"
          label="Print KOT before bill"
          hint="Kitchen ticket first on counter checkout"
          disabled={disabled}
        />
        <SettingChoice
          name="kotBillDelaySeconds"
          label="KOT → Bill delay"
          values={DELAYS}
          unit="s"
          disabled={disabled}
        />
        <SettingSwitch
          name="kotSeparateByCategory"
          label="Split by category"
          hint="Drinks to bar, food to kitchen"
          disabled={disabled}
        />
      </RowGroup>
      <KotQuickTextsPanel />
    </>
  );
}
