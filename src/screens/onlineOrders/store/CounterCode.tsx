import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card } from '@/components/Card';
import { TextField } from '@/components/TextField';
import { useWrite } from '@/components/useWrite';
import {
  cleanTokenPrefix,
  type OnlineStore,
  saveStoreSetting,
  tokenPrefixOf,
} from '@/domain/onlineOrders/store';
import { dialogs } from '@/platform/dialogs';
import { Picture } from '@/platform/picture';
import { StoreSwitchRow } from './StoreSwitches';
import { shareLink, sharePicture } from './sharing';
import { Buttons, LinkText, TaskButton } from './TaskButton';

interface Props {
  store: OnlineStore;
  mayManage: boolean;
}

/** The QR code at the counter, for guests who fetch their food there. */
export function CounterCode({ store, mayManage }: Props) {
  const { restaurantName, counterLink, counterQrImage, settings } = store;
  const { busy, write } = useWrite();
  /** The text in the field while somebody types. */
  const [typed, setTyped] = useState<string>();
  const prefix = typed ?? settings.pickupTokenPrefix;

  const savePrefix = () => {
    setTyped(undefined);
    const next = tokenPrefixOf(prefix);
    if (next === settings.pickupTokenPrefix) return;
    void write({
      body: next,
      send: () => saveStoreSetting('pickupTokenPrefix', next),
      title: 'Save failed',
      failed: 'Could not update setting',
    });
  };
  const download = () =>
    counterQrImage
      ? sharePicture(counterQrImage, `${restaurantName}-counter-qr`)
      : dialogs.alert('Counter QR', 'Restaurant id missing — reopen this screen after login.');
  return (
    <Card
      title="Counter QR (entrance)"
      subtitle={`One QR at the door — no table. Guest enters name, orders, picks up with token (${tokenPrefixOf(prefix)}001…).`}
    >
      {counterQrImage ? (
        <View style={styles.code}>
          <Picture uri={counterQrImage} />
        </View>
      ) : null}
      {counterLink ? <LinkText lines={2}>{counterLink}</LinkText> : null}
      <Buttons>
        <TaskButton label="Download Counter QR" icon="download-outline" task={download} />
        <TaskButton
          label="Share Counter link"
          icon="share-social-outline"
          disabled={!counterLink}
          task={() => shareLink(counterLink, restaurantName)}
        />
      </Buttons>
      {mayManage && (
        <>
          <View>
            <StoreSwitchRow settings={settings} name="enableCounterPickup" label="Enable Counter QR" />
            <StoreSwitchRow settings={settings} name="requireCustomerName" label="Require guest name" />
          </View>
          <TextField
            label="Pickup token prefix"
            placeholder="A"
            autoCapitalize="characters"
            autoCorrect={false}
            maxLength={3}
            editable={!busy}
            value={prefix}
            onChangeText={(text) => setTyped(cleanTokenPrefix(text))}
            onBlur={savePrefix}
          />
        </>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({ code: { alignSelf: 'center', width: 180, height: 180 } });
