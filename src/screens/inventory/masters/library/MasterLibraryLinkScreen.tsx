/*
 * Lists the restaurant's ingredients that have no link to the library, and lets the owner link
 * those with a match. This is done on the single cards or for all matches in one batch. One query
 * supplies the list, and links that still wait for the network are taken out of it. The cards, the
 * summary and the batch work with what remains, so an ingredient that is already on its way isn't
 * offered twice.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { RecordList } from '@/components/RecordList';
import { SteadyList } from '@/components/SteadyTaps';
import { useTabletLayout } from '@/components/useTabletLayout';
import { useWrite } from '@/components/useWrite';
import { inventoryMastersAPI } from '@/domain/inventory/masters/api';
import { useUnlinkedLibraryIngredients } from '@/domain/inventory/masters/queries';
import type { UnlinkedIngredient } from '@/domain/inventory/masters/readLibrary';
import { formatMsg, useTranslation } from '@/i18n';
import { userConfirms } from '@/platform/userConfirms';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { useAuthStore } from '@/server/session/authStore';
import { isRestaurantOwner } from '@/server/session/roles';
import { Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { InventoryScreenShell } from '../../kit/InventoryScreenShell';
import { UnlinkedCard } from './UnlinkedCard';

/** Gives the restaurant's own ingredients the library's tax and codes. */
export function MasterLibraryLinkScreen() {
  const { t } = useTranslation();
  const { isTablet } = useTabletLayout();
  const isOwner = useAuthStore(({ user }) => isRestaurantOwner(user));
  const unlinked = useUnlinkedLibraryIngredients();
  // The server still lists these as unlinked, but for the user they are done. They leave the rows
  // and are subtracted from the total: with 12 unlinked and 3 waiting, the summary says 9.
  const waiting = useWaitingIds();
  // Before the first answer there is no data, and the rows are simply empty.
  const rows = (unlinked.data?.items ?? []).filter(({ id }) => !waiting.has(id));
  return (
    <InventoryScreenShell>
      <SteadyList columns={[rows.map(({ id }) => id)]}>
        <RecordList<UnlinkedIngredient>
          load={unlinked}
          rows={rows}
          loading={t.masterLibraryLinkLoading}
          scene="empty-inventory"
          columns={isTablet ? 2 : 1}
          head={
            <>
              <Text style={styles.text}>{t.masterLibraryLinkSub}</Text>
              {!isOwner && <Text style={styles.text}>{t.masterLibraryOwnerAdds}</Text>}
              {unlinked.data && (
                <Summary total={unlinked.data.total - waiting.size} rows={rows} isOwner={isOwner} />
              )}
            </>
          }
          empty={<AllLinked />}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <UnlinkedCard ingredient={item} isOwner={isOwner} />}
        />
      </SteadyList>
    </InventoryScreenShell>
  );
}

/** Ingredients whose link waits for the network. They count as linked. */
function useWaitingIds(): ReadonlySet<unknown> {
  // The two requests name their ingredients differently: a single link holds one id, a batch a
  // list of them.
  const single = useWaitingNew('/inventory-masters/library/apply');
  const together = useWaitingNew('/inventory-masters/library/apply-batch');
  // An id found in both counts once: singles a and b with a batch of [b, c] give three ids, not
  // four. The total relies on this size.
  return new Set([
    ...single.map(({ rawMaterialId }) => rawMaterialId),
    ...together.flatMap(({ rawMaterialIds }) => rawMaterialIds),
  ]);
}

interface Props {
  /**
   * Comes from the server's total less the waiting links, not from the length of `rows`.
   */
  total: number;
  rows: readonly UnlinkedIngredient[];
  isOwner: boolean;
}

/**
 * Tells how many ingredients are unlinked and how many of them have a match, and links the matched
 * ones in one request. The button needs the owner and at least one match, so an empty batch can't
 * be sent.
 */
function Summary({ total, rows, isOwner }: Props) {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  // With 5 rows of which 3 have a match, the summary, the button and the question all say 3, and 3
  // ids are sent.
  const matched = rows.filter(({ hasLibraryMatch }) => hasLibraryMatch);
  const count = matched.length;

  // Works with the matches of the render in which the button was tapped. If the list changes while
  // the question is open, the ids sent are still those that the user was asked about.
  const linkAll = async () => {
    const text = formatMsg(t.masterLibraryLinkBatchBody, { count });
    const answers = { cancel: t.cancel, confirm: t.masterLibraryLinkBatchConfirm };
    if (!(await userConfirms(t.masterLibraryLinkBatchTitle, text, answers))) return;
    await write({
      body: matched.map(({ id }) => id),
      // The server refuses the whole batch if one of the ingredients was deleted meanwhile.
      send: inventoryMastersAPI.applyLibraryBatch,
      title: t.menuAlertTitle,
      failed: t.masterLibraryLinkFailed,
      // The reply itself fills the gaps in the text, so the names of its fields must be those used
      // in the translations.
      done: (reply) => formatMsg(t.masterLibraryLinkBatchDone, reply),
    });
  };
  return (
    <>
      <ListCard
        icon="information-circle-outline"
        title={formatMsg(t.masterLibraryLinkSummary, { total, matched: count })}
        meta={t.masterLibraryLinkSummarySub}
      />
      {isOwner && count > 0 && (
        <Button
          label={formatMsg(t.masterLibraryLinkBatchAction, { count })}
          loading={busy}
          onPress={() => void linkAll()}
        />
      )}
    </>
  );
}

/**
 * Fills the list when no row is left, also if the last links still wait for the network.
 */
function AllLinked() {
  const { t } = useTranslation();
  return (
    <View style={styles.empty}>
      <Icon name="checkmark-circle" size={IconSize.xl} color={Colors.success} />
      <Text style={styles.title}>{t.masterLibraryLinkEmptyTitle}</Text>
      <Text style={[styles.text, styles.centred]}>{t.masterLibraryLinkEmptySub}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  text: { ...Type.body, color: Colors.textSecondary },
  centred: { textAlign: 'center' },
  title: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary, textAlign: 'center' },
  empty: { flexGrow: 1, minHeight: 220, alignItems: 'center', justifyContent: 'center', gap: Space[2] },
});
