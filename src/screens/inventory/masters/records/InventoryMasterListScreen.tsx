/*
 * Lists the records of one master kind and leads to the form for adding or editing one. The kind
 * comes from the route and decides the title, the icon, the query and the line under each name.
 * Records that still wait to be sent stand above the list; they come from the queue of writes and
 * not from the query, but are read and described by the same functions.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { AccessDeniedAdmin } from '@/components/AccessDeniedAdmin';
import { HeaderButton } from '@/components/HeaderButton';
import { RecordList } from '@/components/RecordList';
import { useScreenHeader } from '@/components/ScreenHeader';
import { useTabletLayout } from '@/components/useTabletLayout';
import { WaitingRows } from '@/components/WaitingRows';
import { getMasterConfig, type InventoryMasterConfig } from '@/domain/inventory/masters/kinds';
import { useMasterList } from '@/domain/inventory/masters/queries';
import { type InventoryMasterRecord, readMaster } from '@/domain/inventory/masters/readRecords';
import { useTranslation } from '@/i18n';
import { isSecondTap } from '@/platform/secondTap';
import type { ScreenRoute } from '@/screens/routes';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { InventoryEmptyState } from '../../kit/InventoryEmptyState';
import { InventoryFab } from '../../kit/InventoryFab';
import { InventoryListCard } from '../../kit/InventoryListCard';
import { InventoryScreenShell } from '../../kit/InventoryScreenShell';
import { Chevron } from '../Chevron';
import { masterMeta } from './masterMeta';

/**
 * Ends with the access message when the route names an unknown kind, so Records can rely on a
 * config. The key remounts the list for another kind, which keeps state such as the old header or
 * scroll position from carrying over.
 */
export function InventoryMasterListScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const kind = getMasterConfig(useRoute<ScreenRoute<'InventoryMasterList'>>().params.masterType);
  if (!kind) return <AccessDeniedAdmin navigation={navigation} title={t.mastersAccessTitle} />;
  return <Records key={kind.type} kind={kind} />;
}

function Records({ kind: { type, titleKey, icon } }: { kind: InventoryMasterConfig }) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { isTablet } = useTabletLayout();
  const records = useMasterList(type);
  // Shared by the header button and the floating button, so both have the same guard. Without a
  // masterId the form opens for a new record.
  const add = () => {
    // This button is where the form has "Save": the second tap of a double tap on that must not open a new form.
    if (!isSecondTap()) navigation.navigate('InventoryMasterForm', { masterType: type });
  };
  // The masterId makes the form screen load this record and edit it.
  const open = ({ _id }: InventoryMasterRecord) =>
    navigation.navigate('InventoryMasterForm', { masterType: type, masterId: _id });
  useScreenHeader({
    title: t[titleKey],
    right: <HeaderButton icon="add-circle-outline" label={t.mastersAddNew} onPress={add} />,
  });
  // Inactive records stay in the list, faded but still open to a tap. masterMeta gives an empty
  // text when a record has nothing to show, and the card then falls back to mastersNoMeta.
  return (
    <InventoryScreenShell>
      <RecordList<InventoryMasterRecord>
        load={records}
        rows={records.data ?? []}
        loading={t.mastersLoading}
        scene="empty-inventory"
        columns={isTablet ? 2 : 1}
        roomBelow={88}
        head={<WaitingRecords type={type} />}
        empty={
          <InventoryEmptyState
            illustrationScene="empty-inventory"
            title={t.mastersEmptyTitle}
            subtitle={t.mastersEmptySub}
          />
        }
        keyExtractor={({ _id }) => _id}
        renderItem={({ item }) => (
          <InventoryListCard
            icon={icon}
            title={item.name}
            meta={masterMeta(type, item) || t.mastersNoMeta}
            rightAccessory={<Chevron />}
            onPress={() => open(item)}
            style={!item.isActive && { opacity: 0.5 }}
          />
        )}
      />
      <InventoryFab accessibilityLabel={t.mastersAddNew} onPress={add} />
    </InventoryScreenShell>
  );
}

/**
 * Finds the waiting new records by a path that includes the type, so a list of units asks for
 * '/inventory-masters/units' and does not show waiting brands.
 */
function WaitingRecords({ type }: { type: string }) {
  const waiting = useWaitingNew(`/inventory-masters/${type}`);
  const rows = waiting.map((body) => {
    // A waiting body goes through readMaster like a server record, so masterMeta can describe it:
    // for purchase-terms, { days: '7' } gets the hint "7 days".
    const record = readMaster(type, body);
    return { id: record._id, label: record.name, hint: masterMeta(type, record) };
  });
  return <WaitingRows rows={rows} />;
}
