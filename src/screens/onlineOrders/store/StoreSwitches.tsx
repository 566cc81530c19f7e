import { Card } from '@/components/Card';
import { RowGroup } from '@/components/RowGroup';
import { SavingSwitchRow } from '@/components/SavingSwitchRow';
import { type OnlineStoreSettings, type StoreSwitch, saveStoreSetting } from '@/domain/onlineOrders/store';
import { tableQrSettingsFromUser, updateRestaurantTableQrSettings } from '@/domain/tables/qrSettings';
import { useAuthStore } from '@/server/session/authStore';

const FAILED = { title: 'Save failed', failed: 'Could not update setting' };

interface Props {
  settings: OnlineStoreSettings;
  name: StoreSwitch;
  label: string;
  hint?: string;
  disabled?: boolean;
}

export const StoreSwitchRow = ({ settings, name, ...row }: Props) => (
  <SavingSwitchRow
    {...row}
    {...FAILED}
    value={settings[name]}
    save={(isOn) => saveStoreSetting(name, isOn)}
  />
);

const SWITCHES: readonly { name: StoreSwitch; label: string }[] = [
  { name: 'enableTakeaway', label: 'Takeaway' },
  { name: 'enableDineIn', label: 'Dine in' },
  { name: 'autoConfirmOrders', label: 'Auto-confirm' },
  { name: 'instantKot', label: 'Instant KOT' },
  { name: 'allowOnlinePayment', label: 'Online payment' },
  { name: 'allowPayAtCounter', label: 'Pay at counter' },
];

export function StoreSwitches({ settings }: { settings: OnlineStoreSettings }) {
  return (
    <RowGroup title="Order settings">
      <StoreSwitchRow
        settings={settings}
        name="allowDineInWithoutTable"
        label="Dine-in by name only"
        hint="Global QR guests can dine in with just a name — no table occupied"
        disabled={!settings.enableDineIn}
      />
      {SWITCHES.map((row) => (
        <StoreSwitchRow key={row.name} settings={settings} {...row} />
      ))}
    </RowGroup>
  );
}

/** This setting is part of the signed-in user's record, as all settings for guests' orders at tables are. */
export function AutoAcceptSwitch() {
  const isOn = useAuthStore(() => tableQrSettingsFromUser().autoAcceptTableQrOrders);
  return (
    <Card
      title="Table QR auto-accept"
      subtitle="When on, customer table QR orders are accepted instantly — KOT prints automatically (requires KOT enabled in Printing settings)."
    >
      <SavingSwitchRow
        {...FAILED}
        label="Auto-accept QR orders"
        value={isOn}
        save={(autoAcceptTableQrOrders) => updateRestaurantTableQrSettings({ autoAcceptTableQrOrders })}
      />
    </Card>
  );
}
