/*
 * Creates the default masters once the user has confirmed it. The card's text tells whether the
 * request is running, waits for the network or can be made. While it runs or waits the card has no
 * press handler, so a tap can't start a second one.
 */
import { StyleSheet } from 'react-native';
import { useWrite } from '@/components/useWrite';
import { inventoryMastersAPI } from '@/domain/inventory/masters/api';
import { useTranslation } from '@/i18n';
import { userConfirms } from '@/platform/userConfirms';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { Colors } from '@/theme';
import { InventoryListCard } from '../../kit/InventoryListCard';
import { Chevron } from '../Chevron';

/** Offers the records that most restaurants begin with. */
export function SeedCard() {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  // A request made without a network isn't done yet, although `busy` may be over. This keeps the
  // card locked until it has left the queue.
  const isWaiting = useWaitingNew('/inventory-masters/seed').length > 0;

  const seed = async () => {
    const answers = { cancel: t.cancel, confirm: t.mastersSeedAction };
    // A refusal ends here, before anything is sent or queued.
    if (!(await userConfirms(t.mastersSeedTitle, t.mastersSeedBody, answers))) return;
    await write({
      body: {},
      // The body is empty, so only the key is handed to the API.
      send: (_, key) => inventoryMastersAPI.seed(key),
      title: t.menuAlertTitle,
      failed: t.mastersSeedFailed,
      done: t.mastersSeeded,
    });
  };
  return (
    <InventoryListCard
      icon="sparkles-outline"
      title={busy ? t.mastersSeeding : t.mastersSeedDefaults}
      meta={isWaiting ? t.menuWaiting : t.mastersSeedBody}
      rightAccessory={<Chevron />}
      onPress={busy || isWaiting ? undefined : () => void seed()}
      style={styles.card}
    />
  );
}

const styles = StyleSheet.create({ card: { borderStyle: 'dashed', borderColor: Colors.primary } });
