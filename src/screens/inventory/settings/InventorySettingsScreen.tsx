/*
 * Shows the restaurant's inventory switches and saves those that were changed. The restaurant's
 * record is loaded first; then a form is filled from the user in the session store. Saving sends
 * only the changes, and afterwards the form starts again from what the store holds by then. Users
 * other than the owner can see the switches but get no save button and can't move them.
 */
import { useNavigation } from '@react-navigation/native';
import { Text } from 'react-native';
import { Button } from '@/components/Button';
import { Loaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { SwitchRow } from '@/components/SwitchRow';
import { useForm } from '@/components/useForm';
import { useLeaveQuestion } from '@/components/useLeaveQuestion';
import { useWrite } from '@/components/useWrite';
import { useRestaurantRecord } from '@/domain/restaurant/useRestaurantRecord';
import { useTranslation } from '@/i18n';
import { userConfirms } from '@/platform/userConfirms';
import { useAuthStore } from '@/server/session/authStore';
import { isRestaurantOwner } from '@/server/session/roles';
import { Colors, Type } from '@/theme';
import {
  type InventorySettingsValues,
  readInventorySettingsFromUser,
  updateRestaurantInventorySettings,
} from './inventorySettings';

export function InventorySettingsScreen() {
  const { t } = useTranslation();
  // Settings is created inside the function, so its form isn't filled before Loaded calls for the
  // content.
  return (
    <Loaded load={useRestaurantRecord()} loading={t.navInventorySettings}>
      {() => <Settings />}
    </Loaded>
  );
}

function Settings() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const user = useAuthStore((session) => session.user);
  const isOwner = isRestaurantOwner(user);
  const { busy, write } = useWrite();
  const { form, toggle, changed, restart } = useForm(() => readInventorySettingsFromUser(user));
  useLeaveQuestion(changed, busy);

  const save = async () => {
    // Compares with false because undefined means that this switch wasn't changed. Only turning
    // the whole feature off needs a confirmation; a change such as { autoBlockItems: false } is
    // sent at once. Declining sends nothing and leaves the form as it is.
    if (changed.enabled === false && !(await mayClose())) return;
    // The body holds just the changed switches; the sending function reads the others anew and
    // merges them in.
    await write({
      body: changed,
      send: updateRestaurantInventorySettings,
      title: t.menuAlertTitle,
      page: t.navInventorySettings,
      failed: t.inventorySaveFailed,
      done: t.inventorySettingsSaved,
      // The user of this render is the one from before the write, so the store has to be asked
      // again; otherwise the form would start from the old values.
      onDone: () => restart(readInventorySettingsFromUser(useAuthStore.getState().user)),
    });
  };
  const mayClose = () =>
    userConfirms(t.inventorySettingsOffTitle, t.inventorySettingsOffText, {
      cancel: t.cancel,
      destructive: t.inventorySettingsOffConfirm,
    });

  const row = (name: keyof InventorySettingsValues, label: string, hint: string) => {
    // Dhaba mode wins over automatic blocking: with both on, updateRestaurantInventorySettings
    // stores autoBlockItems as false. The switch is locked as soon as dhaba mode is turned on in
    // the form, before anything is saved.
    const isOverruled = name === 'autoBlockItems' && form.dhabaMode;
    return <SwitchRow label={label} hint={hint} disabled={!isOwner || isOverruled} {...toggle(name)} />;
  };

  return (
    <Page
      footer={
        isOwner && <Button fullWidth label={t.saveChanges} loading={busy} onPress={() => void save()} />
      }
    >
      {!isOwner && (
        <Text style={[Type.body, { color: Colors.textSecondary }]}>{t.inventorySettingsOwnerOnly}</Text>
      )}
      <RowGroup title={t.inventorySettingsRulesTitle}>
        {row('enabled', t.inventorySettingsEnabled, t.stockDeductionOnSub)}
        {row('autoBlockItems', t.inventorySettingsAutoBlock, t.inventorySettingsAutoBlockSub)}
        {row('autoDeductOnOrderStart', t.inventorySettingsAutoDeduct, t.inventorySettingsAutoDeductSub)}
        {row('dhabaMode', t.inventorySettingsDhabaMode, t.inventorySettingsDhabaModeSub)}
      </RowGroup>
      <RowGroup title={t.inventorySettingsAutopilotTitle}>
        {row('autoHideOutOfStock', t.inventorySettingsAutoHide, t.inventorySettingsAutoHideSub)}
        {row('autoShowWhenStockAdded', t.inventorySettingsAutoShow, t.inventorySettingsAutoShowSub)}
      </RowGroup>
      <RowGroup title={t.inventorySettingsSetupTitle}>
        <Row
          label={t.navInventoryMasters}
          hint={t.inventorySettingsMastersSub}
          onPress={() => navigation.navigate('InventoryMastersHub')}
        />
        <Row
          label={t.masterLibraryTitle}
          hint={t.inventorySettingsLibrarySub}
          onPress={() => navigation.navigate('MasterLibrary')}
        />
      </RowGroup>
    </Page>
  );
}
