/*
 * Shows a sample list, form or hub, the first two against a pretend server whose answer is picked
 * in a bar at the top. The answer goes down to SampleList or SampleVendor, where useSampleLoad
 * turns it into the Load that the page's own components read. The hub takes no part in this: it
 * has its own header and data and is returned before the bar is drawn.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { EmptyState } from '@/components/EmptyState';
import { FloatingButton } from '@/components/FloatingButton';
import { HeaderButton } from '@/components/HeaderButton';
import { Initials } from '@/components/Initials';
import { ListCard } from '@/components/ListCard';
import type { Load } from '@/components/Load';
import { RecordList } from '@/components/RecordList';
import { SearchField } from '@/components/SearchField';
import { Segments } from '@/components/Segments';
import { StatTiles } from '@/components/StatTiles';
import { useSettledText } from '@/components/useSettledText';
import { useTabletLayout } from '@/components/useTabletLayout';
import { useTranslation } from '@/i18n';
import { Colors, Space } from '@/theme';
import { firstLetters } from '@/utils/firstLetters';
import { formatRupees } from '@/utils/money';
import { pause } from '@/utils/pause';
import { SampleForm, sampleVendor } from './SampleForm';
import { SampleHub } from './SampleHub';

/**
 * The hub is picked first, then the list, and whatever remains shows the form. A new member would
 * therefore show the form until it gets a branch of its own.
 */
export type SamplePage = 'list' | 'form' | 'hub';

const names = [
  'Aarav Patel',
  'Priya Ramanathan-Subramaniam, Event Catering & Banquets',
  'क्षितिज श्रीवास्तव',
  'Meera Iyer',
  'Zoya Khan',
];
/**
 * The five names repeat, so the number at the end tells the people apart. The amount grows with
 * the square of that number, from 1250.5 for the first to 1250.5 × 1600 = 2,000,800 for the last,
 * which gives amounts of very different widths.
 */
const people = Array.from({ length: 40 }, (_, place) => ({
  id: String(place),
  name: `${names[place % names.length]} ${place + 1}`,
  spent: 1250.5 * (place + 1) ** 2,
}));

/**
 * These words are also the labels in the bar, so rewording one changes both.
 */
type Answer = 'answers' | 'is slow' | 'fails';

/** A stand-in for the server that answers as the page chooses. */
function useSampleLoad<Data>(answer: Answer, data: Data): Load<Data> {
  // "is slow" gives neither data nor an error and stays so until another answer is picked; "fails"
  // also has no data but sets the error.
  return {
    data: answer === 'answers' ? data : undefined,
    isError: answer === 'fails',
    // Waits without changing anything, so trying again under "fails" ends in the same error.
    refetch: () => pause(1_000),
  };
}

/** Whole pages as the app's areas build them, with a server that answers, is slow or fails. */
export function SamplePages({ page, onBack }: { page: SamplePage; onBack: () => void }) {
  // Must stay above the early return for the hub, because React needs the same hooks in the same
  // order on every render. Kept up here, the answer also survives a change from list to form.
  const [answer, setAnswer] = useState<Answer>('answers');
  if (page === 'hub') return <SampleHub onBack={onBack} />;
  return (
    <View style={styles.screen}>
      <View style={styles.header}>
        <HeaderButton icon="arrow-back" label="Back" onPress={onBack} />
        <View style={styles.server}>
          <Segments
            value={answer}
            onChange={setAnswer}
            options={(['answers', 'is slow', 'fails'] as const).map((key) => ({ key, label: key }))}
          />
        </View>
      </View>
      {page === 'list' ? <SampleList answer={answer} /> : <SampleVendor answer={answer} />}
    </View>
  );
}

function SampleList({ answer }: { answer: Answer }) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const [diet, setDiet] = useState('all');
  const { isTablet } = useTabletLayout();
  // The field shows the raw text at once, while the filter uses the settled one. Lower case is
  // applied here once and to each name below, so the case typed does not matter.
  const asked = useSettledText(text, 300).toLowerCase();
  // The filter runs whatever the answer is; when the hook withholds the data, the list falls back
  // to no rows.
  const load = useSampleLoad(
    answer,
    people.filter(({ name }) => name.toLowerCase().includes(asked)),
  );
  return (
    <View style={styles.screen}>
      <RecordList
        load={load}
        rows={load.data ?? []}
        loading={t.loadingMenu}
        roomBelow={88}
        columns={isTablet ? 2 : 1}
        head={
          <>
            <StatTiles
              stats={[
                { label: t.tabOrders, value: 40 },
                { label: t.tabBilling, value: formatRupees(27676066) },
              ]}
            />
            <SearchField value={text} onChangeText={setText} placeholder={t.placeholderDish} />
            <ChipRow
              value={diet}
              onChange={setDiet}
              options={[t.all, t.veg, t.nonVeg, t.active, t.paused].map((label) => ({ value: label, label }))}
            />
          </>
        }
        empty={<EmptyState embedded compact title={t.emptyNoMatches} subtitle={t.emptyNoMatchesSub} />}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <ListCard
            title={item.name}
            meta={`${item.id} · +91 98450 12345`}
            amount={formatRupees(item.spent)}
            leading={<Initials letters={firstLetters(item.name, 1)} />}
            onPress={() => {}}
          />
        )}
      />
      <FloatingButton label={t.addItem} onPress={() => {}} />
    </View>
  );
}

/**
 * The hook is called inside the JSX, which is allowed because it runs on every render without a
 * condition.
 */
const SampleVendor = ({ answer }: { answer: Answer }) => (
  <SampleForm load={useSampleLoad(answer, sampleVendor)} />
);

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.background },
  header: { flexDirection: 'row', alignItems: 'center', backgroundColor: Colors.surface, padding: Space[1] },
  server: { flex: 1, maxWidth: 360 },
});
