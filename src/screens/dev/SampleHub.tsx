/*
 * Draws a screen with tabs over a thousand generated stock items: a list of cards that unfold, a
 * list with a record beside it, and a page of status rows and loading bones. SampleHub mounts just
 * the view of the current tab, so the search, the unfolded cards and the chosen item start afresh
 * after a switch. Both list views call useMaterialSearch for their rows, their search head and a
 * key that names the current search. The items are built once when the module loads and are not
 * changed afterwards.
 */
import { useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { Bone, usePulse } from '@/components/Bone';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { EmptyState } from '@/components/EmptyState';
import { FloatingButton } from '@/components/FloatingButton';
import { HeaderButton } from '@/components/HeaderButton';
import { ListAndRecord } from '@/components/ListAndRecord';
import { ListCard } from '@/components/ListCard';
import { Page } from '@/components/Page';
import { Pill } from '@/components/Pill';
import { RatioBar } from '@/components/RatioBar';
import { RecordList } from '@/components/RecordList';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { ScreenHeader } from '@/components/ScreenHeader';
import { SearchField } from '@/components/SearchField';
import { SectionTitle } from '@/components/SectionTitle';
import { StatTiles } from '@/components/StatTiles';
import { StatusRow } from '@/components/StatusRow';
import { TabBar } from '@/components/TabBar';
import { useTabletLayout } from '@/components/useTabletLayout';
import { useTranslation } from '@/i18n';
import { Colors, Space } from '@/theme';
import { formatRupees } from '@/utils/money';
import { looks } from './looks';

interface Material {
  id: string;
  name: string;
  stock: number;
  /** The stock as a part of a full store, 0 to 1. */
  share: number;
}

const words = [
  'Basmati rice',
  'Paneer',
  'ताज़ा हरा धनिया',
  'Cold-pressed groundnut oil, 15 litre tin',
  'Curd',
];

/**
 * Everything is derived from the place, so each start gives the same list. Place 3 shows the sums:
 * 21 % 5 is 1, which makes "Paneer 4", and 111 % 400 gives a stock of 111 and a share of 0.2775.
 * The stock is at most 399, so the share stays below 1.
 */
const materials: Material[] = Array.from({ length: 1_000 }, (_, place) => ({
  id: String(place),
  name: `${words[(place * 7) % words.length]} ${place + 1}`,
  stock: (place * 37) % 400,
  share: ((place * 37) % 400) / 400,
}));

/**
 * Low means strictly under a quarter: a stock of 99 (0.2475) passes and 100 does not. Blank text
 * trims to an empty string, which every name includes, so it filters nothing out.
 */
const found = (text: string, isLow: boolean) =>
  materials.filter(
    ({ name, share }) => (!isLow || share < 0.25) && name.toLowerCase().includes(text.trim().toLowerCase()),
  );

/**
 * The two kinds are told apart by whether the row has a title, so Material must not gain a field
 * of that name.
 */
type RowOf = Material | { title: string };

/** With a heading before every 50, as lists by category or day have them. */
const withHeadings = (list: readonly Material[]): RowOf[] =>
  list.flatMap((material, place) =>
    place % 50 === 0
      ? [{ title: `${place + 1} – ${Math.min(list.length, place + 50)}` }, material]
      : [material],
  );

type Tab = 'cards' | 'beside' | 'state';

/** A screen with views of its own, as stock, purchases and customers are. */
export function SampleHub({ onBack }: { onBack: () => void }) {
  const { t } = useTranslation();
  const [tab, setTab] = useState<Tab>('cards');
  return (
    <View style={styles.screen}>
      <ScreenHeader
        title={t.navPurchaseOrders}
        subtitle={t.poListSubtitle}
        onBack={onBack}
        right={<HeaderButton label={t.poCreateAction} onPress={() => {}} />}
      />
      <View style={styles.screen}>
        {tab === 'cards' && <Cards />}
        {tab === 'beside' && <Beside />}
        {tab === 'state' && <States />}
      </View>
      <TabBar
        value={tab}
        onChange={setTab}
        tabs={[
          { key: 'cards', label: t.tabOrders, icon: 'cube-outline', activeIcon: 'cube' },
          { key: 'beside', label: t.stockDeductionTitle, icon: 'list-outline', activeIcon: 'list' },
          { key: 'state', label: t.tabReports, icon: 'pulse-outline', activeIcon: 'pulse' },
        ]}
      />
    </View>
  );
}

/**
 * A load that has already answered, without error. It keeps the full list while the views pass
 * their filtered rows separately, so a search without matches is still a successful load.
 */
const load = { data: materials, isError: false, refetch: async () => undefined };

/**
 * Each caller gets a search of its own. The head is returned as an element and not as a component
 * made in here, which would be a new type on every render and make React mount the text field
 * again, losing focus while typing.
 */
function useMaterialSearch() {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const [filter, setFilter] = useState<'all' | 'low'>('all');
  // The chip counts use the typed text with either filter, so they tell what a switch would show.
  // That makes three passes over the items on each render.
  const rows = found(text, filter === 'low');
  const search = (
    <>
      <SearchField value={text} onChangeText={setText} placeholder={t.poSearchPlaceholder} />
      <ChipRow
        value={filter}
        onChange={setFilter}
        options={[
          { value: 'all', label: t.all, count: found(text, false).length },
          { value: 'low', label: t.inventoryStockLow, count: found(text, true).length },
        ]}
      />
    </>
  );
  // Differs for every pair of filter and text: the filter comes first and holds no space, so "low
  // rice" can only be the low filter with the text "rice".
  return { rows, search, contentKey: `${filter} ${text}` };
}

function Cards() {
  const { t } = useTranslation();
  const { isTablet } = useTabletLayout();
  const { rows, search, contentKey } = useMaterialSearch();
  // Created once and handed to both the list and the floating button, which links the button to
  // the scrolling without a render of this view.
  const [scrollY] = useState(() => new Animated.Value(0));
  // Holds ids rather than places, so a card that a search hides or moves is still unfolded when it
  // comes back.
  const [open, setOpen] = useState<ReadonlySet<string>>(new Set());
  const toggle = (id: string) =>
    setOpen((before) => {
      // Works on a copy, because React takes the same Set object for an unchanged state and may
      // skip the render.
      const next = new Set(before);
      // delete returns true only when the id was there, so a present id is removed and an absent
      // one added: 3 leaves the set on one press and returns on the next.
      if (!next.delete(id)) next.add(id);
      return next;
    });
  // Headings go in after filtering and so number the matches: 120 of them get "1 – 50", "51 – 100"
  // and "101 – 120", while none at all gives no heading and leaves the rows empty. The titles
  // serve as keys beside the ids; they cannot clash, since ids are bare digits. The tile counts
  // the rows without headings.
  return (
    <>
      <RecordList<RowOf>
        load={load}
        rows={withHeadings(rows)}
        loading={t.loadingMenu}
        columns={isTablet ? 2 : 1}
        isWide={(row) => 'title' in row}
        contentKey={contentKey}
        roomBelow={88}
        scrollY={scrollY}
        head={
          <>
            <StatTiles
              stats={[
                { label: t.tabOrders, value: rows.length },
                { label: t.tabBilling, value: formatRupees(1234567.25) },
              ]}
            />
            {search}
          </>
        }
        empty={<EmptyState embedded compact title={t.emptyNoMatches} subtitle={t.emptyNoMatchesSub} />}
        keyExtractor={(row) => ('title' in row ? row.title : row.id)}
        renderItem={({ item }) =>
          'title' in item ? (
            <SectionTitle>{item.title}</SectionTitle>
          ) : (
            <MaterialCard material={item} isOpen={open.has(item.id)} onToggle={toggle} />
          )
        }
      />
      <FloatingButton aboveTabBar label={t.poCreateFabLabel} scrollY={scrollY} onPress={() => {}} />
    </>
  );
}

/**
 * Cards owns isOpen, so a card that is unmounted and mounted again loses nothing. Passing the id
 * to onToggle lets one function serve all cards.
 */
interface CardProps {
  material: Material;
  isOpen: boolean;
  onToggle: (id: string) => void;
}

/**
 * The limit of 0.25 must stay equal to the one in found, or the low filter would list cards whose
 * pill says active.
 */
function MaterialCard({ material, isOpen, onToggle }: CardProps) {
  const { t } = useTranslation();
  const { id, name, stock, share } = material;
  return (
    <ListCard
      icon="cube-outline"
      title={name}
      meta={`${t.inventoryFieldCategory} · kg`}
      amount={`${stock} kg`}
      badge={
        <Pill
          label={share < 0.25 ? t.inventoryStockLow : t.active}
          look={share < 0.25 ? looks.waiting : looks.done}
        />
      }
      footer={<Button size="sm" variant="secondary" label={t.inventoryAddStock} />}
      onPress={() => onToggle(id)}
    >
      {isOpen && <RatioBar ratio={share} color={Colors.success} />}
    </ListCard>
  );
}

function Beside() {
  const { t } = useTranslation();
  const { isTablet } = useTabletLayout();
  const { rows, search, contentKey } = useMaterialSearch();
  // Undefined until the first press. It keeps the item itself, so the record stays in view when a
  // later search drops that item from the list.
  const [chosen, setChosen] = useState<Material>();
  // Off a tablet the record is false, and a press just stores the choice. The key on Page mounts a
  // new page for each id, so nothing such as a scroll position carries over from the item before.
  return (
    <ListAndRecord
      list={
        <RecordList
          load={load}
          rows={rows}
          loading={t.loadingMenu}
          contentKey={contentKey}
          head={search}
          empty={<EmptyState embedded compact title={t.emptyNoMatches} />}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => (
            <ListCard title={item.name} amount={`${item.stock} kg`} onPress={() => setChosen(item)} />
          )}
        />
      }
      record={
        isTablet &&
        (chosen ? (
          <Page key={chosen.id}>
            <SectionTitle>{chosen.name}</SectionTitle>
            <RowGroup>
              <Row label={t.inventoryFieldCategory} value="Kitchen" />
              <Row label={t.inventoryStockLow} value={`${chosen.stock} kg`} />
            </RowGroup>
          </Page>
        ) : (
          <EmptyState embedded title={t.inventorySelectIngredient} />
        ))
      }
    />
  );
}

function States() {
  const { t } = useTranslation();
  // One pulse shared by the three bones keeps them in step.
  const pulse = usePulse();
  return (
    <Page>
      <RowGroup title={t.settings}>
        <StatusRow label={t.tabOrders} badges={[{ label: t.active, variant: 'success' }]} />
        <StatusRow
          label={t.stockDeductionTitle}
          hint={t.stockDeductionSub}
          badges={[
            { label: 'Offline', variant: 'danger' },
            { label: 'No printer', variant: 'warning' },
            { label: 'Auto-print', variant: 'info' },
          ]}
        />
        <StatusRow label={t.language} value={t.hindi} />
      </RowGroup>
      <View style={styles.bones}>
        <Bone pulse={pulse} width={44} height={44} radius={22} />
        <Bone pulse={pulse} width="60%" height={20} />
        <Bone pulse={pulse} width="85%" height={12} />
      </View>
    </Page>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.background },
  bones: { gap: Space[3] },
});
