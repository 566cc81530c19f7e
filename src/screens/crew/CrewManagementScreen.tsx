import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { EmptyState } from '@/components/EmptyState';
import { ListAndRecord } from '@/components/ListAndRecord';
import { Page } from '@/components/Page';
import { RecordList } from '@/components/RecordList';
import { SearchField } from '@/components/SearchField';
import { SheetFor } from '@/components/SheetFor';
import { StatTiles } from '@/components/StatTiles';
import { SteadyList } from '@/components/SteadyTaps';
import { useTabletLayout } from '@/components/useTabletLayout';
import type { CrewCredentials, CrewFilter, CrewMember } from '@/domain/crew/types';
import { CREW, useCrewList } from '@/domain/crew/useCrew';
import { Colors, Space, Type } from '@/theme';
import { CrewCard } from './CrewCard';
import { CrewCredentialsModal } from './CrewCredentialsModal';
import { CrewDetails } from './CrewDetails';
import { CrewFormModal } from './CrewFormModal';
import { ResetPasswordModal } from './ResetPasswordModal';

const FILTERS: readonly { value: CrewFilter; label: string }[] = [
  { value: 'all', label: 'All' },
  { value: 'active', label: 'Active' },
  { value: 'inactive', label: 'Inactive' },
  { value: 'online', label: 'Online' },
  { value: 'offline', label: 'Offline' },
];

/** The accounts with which the kitchen's staff sign in. */
export function CrewManagementScreen() {
  const { isTablet } = useTabletLayout();
  const client = useQueryClient();
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState<CrewFilter>('all');
  const [selected, setSelected] = useState<CrewMember | null>(null);
  const [edited, setEdited] = useState<CrewMember | 'new' | null>(null);
  const [isFormThere, setFormThere] = useState(false);
  const [resetting, setResetting] = useState<CrewMember | null>(null);
  const [credentials, setCredentials] = useState<CrewCredentials | null>(null);
  const list = useCrewList(filter, search);

  const edit = (member: CrewMember | 'new') => {
    setFormThere(true);
    setEdited(member);
  };
  const details = selected && (
    <CrewDetails
      key={selected._id}
      known={selected}
      onEdit={() => edit(selected)}
      onResetPassword={() => setResetting(selected)}
    />
  );

  return (
    <>
      <ListAndRecord
        list={
          <SteadyList columns={[(list.data ?? []).map(({ _id }) => _id)]}>
            <RecordList
              load={list}
              rows={list.data ?? []}
              keyExtractor={({ _id }) => _id}
              renderItem={({ item }) => (
                <CrewCard
                  member={item}
                  isSelected={isTablet && item._id === selected?._id}
                  onOpen={setSelected}
                  onEdit={edit}
                  onRemove={() => setSelected(null)}
                />
              )}
              loading="Loading crew…"
              contentKey={`${filter} ${search}`}
              onRefresh={() => client.invalidateQueries({ queryKey: [CREW] })}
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
                  <Button label="Add Crew" onPress={() => edit('new')} />
                  <ChipRow
                    options={FILTERS}
                    value={filter}
                    onChange={setFilter}
                    accessibilityLabel="Filter"
                  />
                </>
              }
              empty={
                <EmptyState
                  embedded
                  compact
                  title="No crew members yet"
                  subtitle="Add kitchen crew to receive KOTs on the separate Crew App."
                />
              }
            />
          </SteadyList>
        }
        record={
          isTablet &&
          (details ? (
            <Page onRefresh={() => client.invalidateQueries({ queryKey: [CREW] })}>
              <Text accessibilityRole="header" style={styles.title}>
                Crew Details
              </Text>
              {details}
            </Page>
          ) : (
            <EmptyState
              embedded
              title="Crew Details"
              subtitle="Select a crew member to see devices and performance."
            />
          ))
        }
      />
      <SheetFor subject={!isTablet && selected}>
        {(_member, sheet) => (
          <BottomSheet {...sheet} title="Crew Details" onClose={() => setSelected(null)}>
            {details}
          </BottomSheet>
        )}
      </SheetFor>
      <SheetFor subject={edited} onClosed={() => setFormThere(false)}>
        {(member, sheet) => (
          <CrewFormModal
            {...sheet}
            member={member === 'new' ? null : member}
            onClose={() => setEdited(null)}
            onCreated={(created) => setCredentials(created)}
            onSaved={(saved) => {
              // On a phone the details lie over the list: there the new card is enough.
              if (saved && isTablet) setSelected(saved);
              setEdited(null);
            }}
          />
        )}
      </SheetFor>
      <SheetFor subject={resetting}>
        {(member, sheet) => (
          <ResetPasswordModal {...sheet} member={member} onClose={() => setResetting(null)} />
        )}
      </SheetFor>
      <SheetFor subject={!isFormThere && credentials}>
        {(created, sheet) => (
          <CrewCredentialsModal {...sheet} credentials={created} onClose={() => setCredentials(null)} />
        )}
      </SheetFor>
    </>
  );
}

/** Of the rows on screen. What isn't known yet is no 0. */
function figuresOf(members: readonly CrewMember[] | undefined) {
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
