/*
 * Puts the picker's header buttons side by side: ordering settings, download of the table QR
 * codes, and refresh. The settings sheet is opened and closed by state held here, while the tables
 * and the refresh come from the parent.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { HeaderButton } from '@/components/HeaderButton';
import type { TableRow } from '@/domain/tables/types';
import { useTranslation } from '@/i18n';
import { useAuthStore } from '@/server/session/authStore';
import { canManageOnlineOrdering } from '@/server/session/roles';
import { QrOrderSettingsSheet } from '../QrOrderSettingsSheet';
import { shareTableCodes } from './shareTableCodes';

interface Props {
  /** The tables whose QR codes are printed. */
  tables: readonly TableRow[];
  isRefreshing: boolean;
  onRefresh: () => void;
}

export function PickerButtons({ tables, isRefreshing, onRefresh }: Props) {
  const { t } = useTranslation();
  // One permission with two effects: it shows the download button, and it is passed to the
  // settings sheet. The settings button itself is there for everybody.
  const canManage = useAuthStore(({ user }) => canManageOnlineOrdering(user));
  const [isSettingsOpen, setSettingsOpen] = useState(false);
  const [isSharing, setSharing] = useState(false);
  const share = () => {
    setSharing(true);
    // `finally` also runs when sharing fails, so the button can't be left showing its loading
    // state.
    void shareTableCodes(tables).finally(() => setSharing(false));
  };
  return (
    <View style={styles.buttons}>
      <HeaderButton
        icon="settings-outline"
        label={t.tableQrSettingsBtn}
        onPress={() => setSettingsOpen(true)}
      />
      {canManage && (
        <HeaderButton
          icon="download-outline"
          label="Download table QR codes"
          loading={isSharing}
          onPress={share}
        />
      )}
      <HeaderButton
        icon="refresh-outline"
        label={t.tableAccessibilityRefresh}
        disabled={isRefreshing}
        onPress={onRefresh}
      />
      <QrOrderSettingsSheet
        visible={isSettingsOpen}
        onClose={() => setSettingsOpen(false)}
        canManageAutoAccept={canManage}
      />
    </View>
  );
}

const styles = StyleSheet.create({ buttons: { flexDirection: 'row' } });
