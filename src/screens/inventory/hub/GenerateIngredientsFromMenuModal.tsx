/*
 * A bottom sheet that starts generating ingredients from the menu and follows the run. Progress,
 * error and the start function come from the generation prop; the sheet keeps no state and derives
 * from them whether to offer the start, show the run or show its outcome.
 */
import { StyleSheet, Text } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { StatTiles } from '@/components/StatTiles';
import { useTranslation } from '@/i18n';
import { Colors, Type } from '@/theme';
import { LevelBar } from '../kit/LevelBar';
import type { Generation } from './useGeneration';

interface Props {
  open: boolean;
  /**
   * Held by the caller, so the progress doesn't depend on this sheet. The sheet calls its start
   * and otherwise just reads it.
   */
  generation: Generation;
  onClose: () => void;
}

export function GenerateIngredientsFromMenuModal({ open, generation, onClose }: Props) {
  const { t } = useTranslation();
  const { isRunning, progress, error, start } = generation;
  // total may be 0, for which the bar below shows 0 percent instead of dividing by zero. With 3 of
  // 8 scanned it shows 38.
  const { current, total, created, skipped } = progress;
  // A run counts as done when it is no longer running and has left a created or skipped name, or
  // an error. Close then replaces both the start and the cancel button. Before the first run all
  // of these are empty, so the start is offered.
  const isDone = !isRunning && (created.length > 0 || skipped.length > 0 || error !== '');
  // Keeps the list short: with 20 created and 10 skipped it names 8 and 4 of them, while the tiles
  // show the full 20 and 10.
  const names = [...created.slice(0, 8), ...skipped.slice(0, 4)];
  return (
    <BottomSheet
      open={open}
      onClose={onClose}
      title={t.generateIngredientsTitle}
      footer={
        <>
          {isDone ? (
            <Button label={t.close} onPress={onClose} />
          ) : (
            <Button label={t.generateIngredientsAction} loading={isRunning} onPress={() => void start()} />
          )}
          {!isRunning && !isDone && <Button label={t.cancel} variant="ghost" onPress={onClose} />}
        </>
      }
    >
      <Text style={styles.text}>{t.generateIngredientsSub}</Text>
      {error ? (
        <Text accessibilityLiveRegion="polite" style={styles.error}>
          {error}
        </Text>
      ) : null}
      {(isRunning || total > 0) && (
        <>
          <LevelBar percent={total > 0 ? Math.round((current / total) * 100) : 0} color={Colors.primary} />
          <Text style={styles.text}>
            {isRunning ? `${t.generateIngredientsScanning} ${current}/${total}` : t.generateIngredientsDone}
          </Text>
          <StatTiles
            stats={[
              {
                label: t.generateIngredientsCreated,
                value: created.length,
                color: Colors.badge.success.text,
              },
              { label: t.generateIngredientsSkipped, value: skipped.length },
            ]}
          />
          {names.length > 0 && <Text style={styles.text}>{names.map((name) => `• ${name}`).join('\n')}</Text>}
        </>
      )}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  text: { ...Type.body, color: Colors.textSecondary },
  error: { ...Type.body, color: Colors.badge.error.text },
});
