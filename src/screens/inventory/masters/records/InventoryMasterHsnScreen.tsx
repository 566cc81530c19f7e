/*
 * Searches the tax codes on the server while the user types. The search bar keeps the raw text,
 * useServerSearch derives from it the settled text for the query, and resultOf screens the query's
 * load before the list gets it. So the rows on screen belong to what is typed now, not to an
 * earlier text.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { RecordList } from '@/components/RecordList';
import { useTabletLayout } from '@/components/useTabletLayout';
import { useHsnMasterSearch } from '@/domain/inventory/masters/queries';
import type { HsnCodeRecord } from '@/domain/inventory/masters/readRecords';
import { useTranslation } from '@/i18n';
import { Colors, FontWeight, Type } from '@/theme';
import { InventoryEmptyState } from '../../kit/InventoryEmptyState';
import { InventoryScreenShell } from '../../kit/InventoryScreenShell';
import { InventorySearchBar } from '../../kit/InventorySearchBar';
import { useInventoryUiStyles } from '../../kit/useInventoryUiStyles';
import { useServerSearch } from '../useServerSearch';

/** Looks up which tax code and rate goods have. */
export function InventoryMasterHsnScreen() {
  const { t } = useTranslation();
  const { isTablet } = useTabletLayout();
  const [typed, setTyped] = useState('');
  // After "10" becomes "100", text stays "10" until typing has settled, and resultOf holds the
  // rows for "10" back. isTooShort looks at the typed text itself, so deleting down to one letter
  // clears the list without that delay.
  const { text, isTooShort, resultOf } = useServerSearch(typed);
  // The query hook runs on every render, as hooks must not be called conditionally; whether its
  // rows are shown is decided afterwards by resultOf.
  const codes = resultOf(useHsnMasterSearch(text));
  // An empty list has two meanings. Below two letters resultOf gives an empty array, and the user
  // is asked to search; from two letters on, the title says that nothing matches.
  return (
    <InventoryScreenShell>
      <RecordList<HsnCodeRecord>
        load={codes}
        rows={codes.data ?? []}
        loading={t.mastersLoading}
        columns={isTablet ? 2 : 1}
        contentKey={text}
        head={
          <>
            <Text style={styles.hint}>{t.mastersHsnHint}</Text>
            <InventorySearchBar
              autoCapitalize="characters"
              value={typed}
              onChangeText={setTyped}
              placeholder={t.mastersHsnSearch}
            />
          </>
        }
        empty={
          <InventoryEmptyState
            icon={isTooShort ? 'search-outline' : 'document-text-outline'}
            title={isTooShort ? t.mastersHsnSearchTitle : t.emptyNoMatches}
            subtitle={t.mastersHsnSearchSub}
          />
        }
        keyExtractor={({ _id }) => _id}
        renderItem={({ item }) => <CodeCard code={item} />}
      />
    </InventoryScreenShell>
  );
}

/**
 * The rate is a text before the filter sees it, so 0 still shows as "GST 0%". Only an empty or
 * missing description drops out, together with its separator.
 */
function CodeCard({ code: { hsnCode, name, gstPercent, description } }: { code: HsnCodeRecord }) {
  const { lineCard } = useInventoryUiStyles();
  return (
    <View style={lineCard}>
      <Text style={styles.code}>{hsnCode}</Text>
      <Text style={styles.name}>{name}</Text>
      <Text style={styles.details}>{[`GST ${gstPercent}%`, description].filter(Boolean).join(' · ')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  hint: { ...Type.body, color: Colors.textSecondary },
  code: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.primary },
  name: { ...Type.bodyMd, color: Colors.textPrimary },
  details: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});
