import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { EmptyState } from '@/components/EmptyState';
import { FloatingButton } from '@/components/FloatingButton';
import { HeaderButton } from '@/components/HeaderButton';
import { Initials } from '@/components/Initials';
import { ListCard } from '@/components/ListCard';
import type { Load } from '@/components/Load';
import { Loaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { RecordList } from '@/components/RecordList';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { SearchField } from '@/components/SearchField';
import { SectionTitle } from '@/components/SectionTitle';
import { Segments } from '@/components/Segments';
import { StatTiles } from '@/components/StatTiles';
import { TextField } from '@/components/TextField';
import { useSettledText } from '@/components/useSettledText';
import { useTabletLayout } from '@/components/useTabletLayout';
import { useWrite } from '@/components/useWrite';
import { useTranslation } from '@/i18n';
import { Colors, Space, Type } from '@/theme';
import { firstLetters } from '@/utils/firstLetters';
import { formatRupees } from '@/utils/money';
import { pause } from '@/utils/pause';

export type SamplePage = 'list' | 'form';

const names = [
  'Aarav Patel',
  'Priya Ramanathan-Subramaniam, Event Catering & Banquets',
  'क्षितिज श्रीवास्तव',
  'Meera Iyer',
  'Zoya Khan',
];
const people = Array.from({ length: 40 }, (_, place) => ({
  id: String(place),
  name: `${names[place % names.length]} ${place + 1}`,
  spent: 1250.5 * (place + 1) ** 2,
}));

type Answer = 'answers' | 'is slow' | 'fails';

/** A server that does what the page above tells it to. */
function useSampleLoad<Data>(answer: Answer, data: Data): Load<Data> {
  return {
    data: answer === 'answers' ? data : undefined,
    isError: answer === 'fails',
    refetch: () => pause(1_000),
  };
}

/** Whole pages as areas build them, with a server in every mood. */
export function SamplePages({ page, onBack }: { page: SamplePage; onBack: () => void }) {
  const [answer, setAnswer] = useState<Answer>('answers');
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
      {page === 'list' ? <SampleList answer={answer} /> : <SampleForm answer={answer} />}
    </View>
  );
}

function SampleList({ answer }: { answer: Answer }) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const [diet, setDiet] = useState('all');
  const { isTablet } = useTabletLayout();
  const asked = useSettledText(text, 300).toLowerCase();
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

function SampleForm({ answer }: { answer: Answer }) {
  const { t } = useTranslation();
  const load = useSampleLoad(answer, people[1]!);
  return (
    <Loaded load={load} loading={t.loadingMenu}>
      {(person) => <Form name={person.name} />}
    </Loaded>
  );
}

function Form({ name: known }: { name: string }) {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  const [name, setName] = useState(known);
  const [sent, setSent] = useState<string[]>([]);
  const save = () =>
    write({
      body: { name },
      send: async (_body, key) => {
        setSent((keys) => [...keys, key]);
        await pause(1_000);
        if (!name.trim()) throw new Error(t.itemName);
      },
      title: t.menuItemDetails,
      failed: t.saveFailed,
    });
  return (
    <Page
      onRefresh={() => {}}
      footer={<Button fullWidth label={t.saveChanges} loading={busy} onPress={save} />}
    >
      <TextField label={t.itemName} value={name} onChangeText={setName} />
      <SectionTitle>{t.menuBasicsSection}</SectionTitle>
      <TextField label={t.menuItemDescription} multiline />
      <RowGroup title={t.settings}>
        <Row label={t.language} value={t.hindi} onPress={() => {}} />
        <Row label={t.deleteItem} icon="trash-outline" destructive onPress={() => {}} />
      </RowGroup>
      <Text style={styles.key}>{sent.join('\n')}</Text>
    </Page>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.background },
  header: { flexDirection: 'row', alignItems: 'center', backgroundColor: Colors.surface, padding: Space[1] },
  server: { flex: 1, maxWidth: 360 },
  key: { ...Type.caption, color: Colors.textSecondary },
});
