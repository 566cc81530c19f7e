/*
 * Shows one ingredient that is not linked to the library, with the suggested library entry below
 * it when there is one. An owner can apply the suggestion: the tap passes the steady guard and
 * link sends the ingredient's id with the suggested key through useWrite. While that write runs,
 * busy turns the button into its loading state. The card changes nothing in the list itself.
 */
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { ListCard } from '@/components/ListCard';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { useWrite } from '@/components/useWrite';
import { linkIngredient } from '@/domain/inventory/masters/changes';
import type { UnlinkedIngredient } from '@/domain/inventory/masters/readLibrary';
import { formatMsg, useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';
import { libraryLine } from './libraryLine';

/**
 * Everyone sees the suggestion, but the button needs both a suggestion and isOwner.
 */
export function UnlinkedCard({ ingredient, isOwner }: { ingredient: UnlinkedIngredient; isOwner: boolean }) {
  const { t } = useTranslation();
  const { busy, write } = useWrite();
  // Two separate signals: the icon, the "no match" note and the fading follow hasLibraryMatch,
  // while the box and the button follow suggestion.
  const { id, name, unit, hasLibraryMatch, suggestion } = ingredient;
  // A linked ingredient leaves the list, and the next card moves up under the finger.
  const steady = useSteadyTaps(suggestion?.libraryKey ?? '', id);
  // Takes the key as an argument because suggestion may be missing here; the caller sits behind
  // the check that it exists.
  const link = (libraryKey: string) =>
    write({
      body: { rawMaterialId: id, libraryKey },
      send: linkIngredient,
      title: t.menuAlertTitle,
      failed: t.masterLibraryLinkFailed,
      done: formatMsg(t.masterLibraryLinkApplied, { name }),
    });
  // The filter drops the false that a matched ingredient puts into meta: unit "kg" reads just "kg"
  // with a match and gets the note after " · " without one. An empty unit becomes a dash.
  return (
    <ListCard
      icon={hasLibraryMatch ? 'link-outline' : 'help-outline'}
      title={name}
      meta={[unit || '—', !hasLibraryMatch && t.masterLibraryLinkNoMatch].filter(Boolean).join(' · ')}
      footer={
        suggestion &&
        isOwner && (
          <Animated.View style={steady.look}>
            <Button
              size="sm"
              variant="secondary"
              label={t.masterLibraryLinkApplyOne}
              aria-valuetext={name}
              loading={busy}
              onPress={steady(() => void link(suggestion.libraryKey))}
            />
          </Animated.View>
        )
      }
      style={!hasLibraryMatch && styles.faint}
    >
      {suggestion && (
        <View style={styles.match}>
          <Text style={styles.caption}>{t.masterLibraryLinkSuggested}</Text>
          <Text style={styles.name}>{suggestion.name}</Text>
          <Text style={styles.line}>
            {libraryLine(t, {
              category: suggestion.categoryName,
              unit: suggestion.unitCode,
              gst: suggestion.gstPct,
              storage: suggestion.hsnCode,
            })}
          </Text>
        </View>
      )}
    </ListCard>
  );
}

const styles = StyleSheet.create({
  faint: { opacity: 0.75 },
  match: {
    gap: Space[0.5],
    marginTop: Space[1],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.primarySubtle,
  },
  caption: { ...Type.caption, color: Colors.textSecondary },
  name: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  line: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});
