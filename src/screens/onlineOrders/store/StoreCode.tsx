import { StyleSheet, Text, View } from 'react-native';
import { Card } from '@/components/Card';
import { FieldRow } from '@/components/FieldRow';
import { Icon } from '@/components/Icon';
import { useWrite } from '@/components/useWrite';
import { showToastDone, showToastFailure } from '@/domain/notifications/toastStore';
import type { OnlineStore } from '@/domain/onlineOrders/store';
import { orderAPI } from '@/domain/orders/api';
import { shareGlobalQrPoster } from '@/domain/tables/qrPosters';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { links } from '@/platform/links';
import { Picture } from '@/platform/picture';
import { userConfirms } from '@/platform/userConfirms';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { shareLink, sharePicture, tellShared } from './sharing';
import { Buttons, LinkText, TaskButton } from './TaskButton';

export function StoreHead({ store }: { store: OnlineStore }) {
  const { restaurantName, storeLink, storeQrImage } = store;
  const share = async () => {
    if (!storeLink) return dialogs.alert('Store link', 'Tap Regenerate to create your store link first.');
    if (await shareLink(storeLink, restaurantName)) {
      showToastDone({
        title: 'Link shared',
        subtitle: 'Customers can order from home via your store link',
      });
    }
  };
  return (
    <Card>
      <View style={styles.top}>
        <View style={styles.texts}>
          <Text style={styles.caption}>ONLINE ORDERING</Text>
          <Text accessibilityRole="header" style={styles.name}>
            {restaurantName}
          </Text>
          <Text style={[Type.label, { color: Colors.textSecondary }]}>
            Download store QR, counter QR, and printable table codes
          </Text>
        </View>
        <View style={styles.code}>
          {storeQrImage ? (
            <Picture uri={storeQrImage} />
          ) : (
            <Icon name="qr-code-outline" size={64} color={Colors.textHint} />
          )}
        </View>
      </View>
      <Buttons>
        <TaskButton
          primary
          label="Download QR"
          icon="download-outline"
          disabled={!storeQrImage}
          task={() => sharePicture(storeQrImage, `${restaurantName}-global-qr`)}
        />
        <TaskButton label="Share link" icon="share-social-outline" task={share} />
      </Buttons>
      {storeLink ? <LinkText lines={1}>{storeLink}</LinkText> : null}
    </Card>
  );
}

interface Props {
  store: OnlineStore;
  mayManage: boolean;
  reload: () => Promise<unknown>;
}

/** The one QR code that leads every guest to the restaurant's store. */
export function StoreCode({ store, mayManage, reload }: Props) {
  const { t } = useTranslation();
  const { write } = useWrite();
  const { restaurantName, storeLink } = store;
  const poster = (size: 'a4' | 'a5') => () =>
    tellShared(shareGlobalQrPoster({ restaurantName, storeUrl: storeLink, size }), {
      title: 'Poster failed',
      failed: 'Could not create poster',
    });
  const openStore = async () => {
    // The address comes from the server. With another scheme than http it could start some other app.
    if (/^https?:\/\//i.test(storeLink)) {
      return links.open(storeLink).catch(() => showToastFailure({ title: t.onlineStoreNotOpened }));
    }
    return dialogs.alert('Store link', 'Tap Regenerate first to create your store link.');
  };
  const regenerate = async () => {
    if (storeLink) {
      const answers = { cancel: t.cancel, destructive: 'Regenerate' };
      if (!(await userConfirms(t.onlineRegenerateTitle, t.onlineRegenerateBody, answers))) return;
    }
    const outcome = await write({
      body: storeLink,
      send: orderAPI.regenerateOnlineOrderingQr,
      title: 'Regenerate failed',
      failed: 'Could not regenerate QR',
    });
    if (outcome === 'saved') await reload();
  };
  return (
    <Card
      title="Global store QR"
      subtitle="One QR for counter pickup, takeaway, and dine-in — plus home ordering from the store link."
    >
      <FieldRow>
        <TaskButton label="A4 Poster" icon="document-outline" disabled={!storeLink} task={poster('a4')} />
        <TaskButton label="A5 Stand" icon="easel-outline" disabled={!storeLink} task={poster('a5')} />
        <TaskButton label="Open store" icon="open-outline" task={openStore} />
        {mayManage && <TaskButton label="Regenerate" icon="refresh-outline" task={regenerate} />}
      </FieldRow>
    </Card>
  );
}

const styles = StyleSheet.create({
  top: { flexDirection: 'row', gap: Space[3] },
  texts: { flex: 1, gap: Space[0.5] },
  caption: { ...Type.caption, fontWeight: FontWeight.bold, color: Colors.primary },
  name: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  code: { width: 88, height: 88, alignItems: 'center', justifyContent: 'center' },
});
