/*
 * The crew page's list, with search, filter, figures and a button for a new account above the
 * cards. Search text and filter live here and go to `useCrewList`, whose answer feeds both the
 * cards and the figures. Opening, editing and refreshing are passed up to the parent; the cards
 * send their status changes and removals themselves and report only a confirmed removal through
 * `onRemove`.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { EmptyList } from '@/components/EmptyList';
import { RecordList } from '@/components/RecordList';
import { SearchField } from '@/components/SearchField';
import { StatTiles } from '@/components/StatTiles';
import { SteadyList } from '@/components/SteadyTaps';
import type { CrewFilter, CrewMember } from '@/domain/crew/types';
import { useCrewList } from '@/domain/crew/useCrew';
import { Colors, Space, Type } from '@/theme';
import { CrewCard } from './CrewCard';

const FILTERS: readonly { value: CrewFilter; label: string }[] = [
  { value: 'all', label: 'All' },
  { value: 'active', label: 'Active' },
  { value: 'inactive', label: 'Inactive' },
  { value: 'online', label: 'Online' },
  { value: 'offline', label: 'Offline' },
];

interface Props {
  /** The account whose details are shown beside the list. */
  selectedId: string | undefined;
  onOpen: (member: CrewMember) => void;
  /**
   * 'new' asks for an empty form. The cards pass their account, the button above them passes
   * 'new'.
   */
  onEdit: (member: CrewMember | 'new') => void;
  onRemove: () => void;
  onRefresh: () => Promise<unknown>;
}

export function CrewList({ selectedId, onOpen, onEdit, onRemove, onRefresh }: Props) {
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState<CrewFilter>('all');
  // The figures count this result and not the whole crew: if a search leaves three accounts,
  // "Total Crew" reads 3. Both values are also part of `contentKey`, so the list can tell another
  // question from a mere refresh.
  const list = useCrewList(filter, search);
  // The rows need an array even before anything is loaded. `figuresOf` gets `list.data` itself,
  // because this fallback would make "not loaded" look like "no crew".
  const members = list.data ?? [];
  // The ids go in as one column, in the order of the rows. They have to be the same ids that the
  // cards give to `useSteadyTaps`, so both use `_id`.
  return (
    <SteadyList columns={[members.map(({ _id }) => _id)]}>
      <RecordList
        load={list}
        rows={members}
        keyExtractor={({ _id }) => _id}
        renderItem={({ item }) => (
          <CrewCard
            member={item}
            isSelected={item._id === selectedId}
            onOpen={onOpen}
            onEdit={onEdit}
            onRemove={onRemove}
          />
        )}
        loading="Loading crew…"
        contentKey={`${filter} ${search}`}
        onRefresh={onRefresh}
        head={
          <>
            <View style={styles.intro}>
              <Text accessibilityRole="header" style={styles.title}>
                Crew Management
              </Text>
              <Text style={styles.text}>
                Create kitchen users, monitor devices, printers, and Crew App access.
              </Text>
            </View>
            <StatTiles stats={figuresOf(list.data)} />
            <SearchField
              value={search}
              onChangeText={setSearch}
              placeholder="Name, mobile, kitchen"
              accessibilityLabel="Search"
            />
            <Button label="Add Crew" onPress={() => onEdit('new')} />
            <ChipRow options={FILTERS} value={filter} onChange={setFilter} accessibilityLabel="Filter" />
          </>
        }
        empty={
          <EmptyList
            title="No crew members yet"
            subtitle="Add kitchen crew to receive KOTs on the separate Crew App."
          />
        }
      />
    </SteadyList>
  );
}

/** Counts the accounts in the list. While they aren't loaded it shows a dash, not 0. */
function figuresOf(members: readonly CrewMember[] | undefined) {
  // If `members` is undefined, `?.` skips the whole chain, `.length` included, and `??` puts the
  // dash. An empty list gives 0, which `??` keeps; with `||` it would turn into a dash too.
  const count = (counts: (member: CrewMember) => boolean) => members?.filter(counts).length ?? '–';
  return [
    { label: 'Total Crew', value: count(() => true) },
    { label: 'Online', value: count(({ isOnline }) => isOnline) },
    { label: 'Printers', value: count(({ isPrinterConnected }) => isPrinterConnected) },
  ];
}

const styles = StyleSheet.create({
  intro: { gap: Space[1] },
  title: { ...Type.h3, color: Colors.textPrimary },
  text: { ...Type.body, color: Colors.textSecondary },
});
