import { StyleSheet } from 'react-native';
import { useWrite } from '@/components/useWrite';
import { loadDefaultMasters, refetchMasters } from '@/domain/inventory/masters/changes';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { Colors } from '@/theme';
import { InventoryListCard } from '../../kit/InventoryListCard';
import { Chevron } from '../Chevron';

/** Offers the records that most restaurants begin with. */
export function SeedCard() {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  const isWaiting = useWaitingNew('/inventory-masters/seed', refetchMasters).length > 0;

  const seed = async () => {
    const buttons = [{ text: t.cancel, style: 'cancel' as const }, { text: t.mastersSeedAction }];
    if ((await dialogs.choose(t.mastersSeedTitle, t.mastersSeedBody, buttons)) !== 1) return;
    await write({
      body: {},
      send: (_, key) => loadDefaultMasters(key),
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
