/*
 * Shows the crew list with one member's details: beside the list on a tablet, in a bottom sheet on
 * a phone. Tapping a card sets the one `selected` record, from which both places draw the same
 * details element. Editing and resetting a password go through the sheets that `useCrewSheets`
 * supplies, and a saved record comes back here through its callback.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { EmptyState } from '@/components/EmptyState';
import { ListAndRecord } from '@/components/ListAndRecord';
import { Page } from '@/components/Page';
import { SheetFor } from '@/components/SheetFor';
import { useTabletLayout } from '@/components/useTabletLayout';
import type { CrewMember } from '@/domain/crew/types';
import { CREW } from '@/domain/crew/useCrew';
import { Colors, Type } from '@/theme';
import { CrewDetails } from './CrewDetails';
import { CrewList } from './CrewList';
import { useCrewSheets } from './useCrewSheets';

/** The accounts with which the kitchen's staff sign in. */
export function CrewManagementScreen() {
  const { isTablet } = useTabletLayout();
  const client = useQueryClient();
  // Query keys match by prefix, so this marks every query whose key starts with CREW as stale and
  // refetches those in use. The promise is returned, so a caller can wait for the refetch.
  const refresh = () => client.invalidateQueries({ queryKey: [CREW] });
  // Null means that nobody is open. On a phone any record here opens the sheet, which is why
  // closing that sheet must set null again.
  const [selected, setSelected] = useState<CrewMember | null>(null);
  const { edit, resetPassword, sheets } = useCrewSheets((saved) => {
    // On a phone the details would cover the list, where the changed card shows already.
    if (isTablet) setSelected(saved);
  });
  // The key makes React build the details anew for another member, so no state of the last one
  // carries over.
  const details = selected && (
    <CrewDetails
      key={selected._id}
      known={selected}
      onEdit={() => edit(selected)}
      onResetPassword={() => resetPassword(selected)}
    />
  );

  return (
    <>
      <ListAndRecord
        list={
          <CrewList
            selectedId={isTablet ? selected?._id : undefined}
            onOpen={setSelected}
            onEdit={edit}
            onRemove={() => setSelected(null)}
            onRefresh={refresh}
          />
        }
        record={
          isTablet &&
          (details ? (
            <Page onRefresh={refresh}>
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
      {sheets}
    </>
  );
}

const styles = StyleSheet.create({ title: { ...Type.h3, color: Colors.textPrimary } });
