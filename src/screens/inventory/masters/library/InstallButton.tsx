/*
 * Installs the library's setup for the chosen type of business, or installs it again. A tap asks
 * for confirmation, then `write` sends the request and reports how it went. The button is locked
 * for users who aren't the owner and while an earlier install waits for the network, and a note
 * below it gives the reason.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { useWrite } from '@/components/useWrite';
import { inventoryMastersAPI } from '@/domain/inventory/masters/api';
import { formatMsg, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { userConfirms } from '@/platform/userConfirms';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { useAuthStore } from '@/server/session/authStore';
import { isRestaurantOwner } from '@/server/session/roles';
import { Colors, IconSize, Space, Type } from '@/theme';

interface Props {
  businessType: string;
  /**
   * Makes this a reinstall: the label changes, on the button and in the question, and the request
   * carries `force`.
   */
  isInstalled: boolean;
}

/** Installs categories, units, taxes and storage places, never ingredients. Only the owner may do it. */
export function InstallButton({ businessType, isInstalled }: Props) {
  const { t } = useTranslation();
  const isOwner = useAuthStore(({ user }) => isRestaurantOwner(user));
  const { busy, write } = useWrite();
  const isWaiting = useWaitingNew('/inventory-masters/library/install').length > 0;
  const label = isInstalled ? t.masterLibraryReinstallSetup : t.masterLibrarySetupAction;
  // The rule about the owner comes first, so other users read that reason even while an install
  // waits. With neither reason the value is `false` and no note is drawn.
  const note = (!isOwner && t.masterLibraryOwnerOnly) || (isWaiting && t.menuWaiting);

  const install = async () => {
    const answers = { cancel: t.cancel, confirm: label };
    if (!(await userConfirms(t.masterLibrarySetupTitle, t.masterLibrarySetupBody, answers))) return;
    await write({
      body: { businessType, force: isInstalled, skipIngredients: true as const },
      send: inventoryMastersAPI.installLibrary,
      title: t.menuAlertTitle,
      failed: t.masterLibraryInstallFailed,
      // Gives null instead of a message if everything was there already, because `onDone` then
      // tells it in a dialog. Otherwise the text depends on `mastersOnly`: without it, the number
      // of created ingredients is named.
      done: ({ alreadyInstalled, mastersOnly, ingredientsCreated }) => {
        if (alreadyInstalled) return null;
        return mastersOnly
          ? t.masterLibrarySetupInstalled
          : formatMsg(t.masterLibraryInstalled, { count: ingredientsCreated });
      },
      // The reply may be missing here, and then no dialog appears.
      onDone: (reply) => {
        if (reply?.alreadyInstalled) void dialogs.alert(t.menuAlertTitle, t.masterLibraryAlreadyInstalled);
      },
    });
  };
  return (
    <View style={styles.part}>
      <Button
        label={label}
        leftIcon={<Icon name="settings-outline" size={IconSize.sm} color={Colors.textInverse} />}
        loading={busy}
        disabled={!isOwner || isWaiting}
        onPress={() => void install()}
      />
      {note && <Text style={styles.note}>{note}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  part: { gap: Space[2] },
  note: { ...Type.label, color: Colors.textSecondary, textAlign: 'center' },
});
