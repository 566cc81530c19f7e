/*
 * Lets the user pick a bill or a kitchen ticket, has a sample drawn by `previewPaper` and shows
 * the returned PNG in a pinch zoom. Nothing is drawn on opening: the first tap on a button starts
 * it, and until then a hint fills the place. Each drawing runs as the one job of `useOneJob`,
 * whose state disables the buttons and shows the spinner. It ends in either a picture with its
 * measures or an error text.
 */
import { useState } from 'react';
import { ActivityIndicator, Image, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Button } from '@/components/Button';
import { useOneJob } from '@/components/useOneJob';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import type { PreviewResult } from '@/platform/printer/types';
import { paperSizeOf } from '@/screens/printing/paperSize';
import { describeError } from '@/server/http/errors';
import { Colors, Layout, Space, Type } from '@/theme';
import { PinchZoom } from './PinchZoom';
import { type Paper, previewPaper } from './samplePapers';

/**
 * Both the buttons and the argument of `render` come from this list, and `as const` keeps the
 * names narrow enough to pass as `Paper`.
 */
const PAPERS = [
  { paper: 'bill', label: 'Bill' },
  { paper: 'kot', label: 'KOT' },
] as const;

/**
 * Limits the picture's width before zooming: a window 360 wide gives 360, one 800 wide gives 420.
 */
const WIDEST = 420;
/** The preview's width divided by its height. */
const RATIO = 0.55;

/** Shows a sample bill or ticket as the printer would print it. */
export default function ReceiptPreviewScreen() {
  // The paper last asked for, not necessarily the one on display. Refresh draws this one again,
  // also after a failure.
  const [mode, setMode] = useState<Paper>('bill');
  // Stays in place while a new drawing runs, so the old picture remains visible under the spinner
  // until the result replaces it.
  const [picture, setPicture] = useState<PreviewResult | null>(null);
  // Kept as finished text, so a later change of the paper size setting doesn't relabel a picture
  // that was drawn before it.
  const [measures, setMeasures] = useState('');
  const [error, setError] = useState('');
  const { job, run } = useOneJob<'render'>();
  const paperSize = usePosSettingsStore((settings) => paperSizeOf(settings.paperSize));
  // The size at scale 1; the height is this width divided by `ratio`. A picture of 384×480 has the
  // ratio 0.8, so a width of 360 gives a height of 450. One of 384×960 has 0.4, which is raised to
  // 0.55: the height becomes about 655, and `contain` fits the whole picture in with room at its
  // sides.
  const width = Math.min(WIDEST, useWindowDimensions().width);
  const isBusy = job !== null;
  // A short ticket gets a lower preview, without empty room below it.
  const ratio = picture ? Math.max(RATIO, picture.width / picture.height) : RATIO;

  const render = (paper: Paper) =>
    run('render', async () => {
      // Set before the wait, so the pressed button is highlighted while the drawing still runs.
      setMode(paper);
      setError('');
      try {
        const result = await previewPaper(paper);
        setPicture(result);
        setMeasures(`${result.width}×${result.height} · ${result.renderMs.toFixed(1)} ms · ${paperSize}`);
      } catch (failure) {
        // Without this, the previous picture would stay below the error and could pass for the
        // result of the failed attempt.
        setPicture(null);
        setError(describeError(failure));
      }
    });

  return (
    <View style={styles.screen}>
      <View style={styles.tools}>
        {PAPERS.map(({ paper, label }) => (
          <Button
            key={paper}
            label={label}
            variant={mode === paper ? 'primary' : 'ghost'}
            disabled={isBusy}
            style={styles.tool}
            onPress={() => void render(paper)}
          />
        ))}
        <Button
          label="Refresh"
          variant="ghost"
          disabled={isBusy}
          style={styles.tool}
          onPress={() => void render(mode)}
        />
      </View>
      {measures ? <Text style={styles.measures}>{measures}</Text> : null}
      {error ? (
        <Text accessibilityLiveRegion="polite" style={styles.error}>
          {error}
        </Text>
      ) : null}
      {isBusy && <ActivityIndicator color={Colors.primary} style={styles.spinner} />}
      {picture ? (
        <PinchZoom>
          {(scale) => (
            <Image
              accessibilityLabel={mode === 'bill' ? 'Bill' : 'KOT'}
              source={{ uri: `data:image/png;base64,${picture.pngBase64}` }}
              resizeMode="contain"
              style={[styles.picture, { width: width * scale, height: (width * scale) / ratio }]}
            />
          )}
        </PinchZoom>
      ) : (
        !isBusy &&
        !error && <Text style={styles.hint}>Tap Bill or KOT to preview the exact print layout.</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  tools: {
    flexDirection: 'row',
    gap: Space[2],
    width: '100%',
    maxWidth: 640,
    alignSelf: 'center',
    padding: Layout.screenPaddingH,
  },
  tool: { flex: 1 },
  measures: { ...Type.label, paddingBottom: Space[2], textAlign: 'center', color: Colors.textSecondary },
  error: {
    ...Type.body,
    paddingHorizontal: Layout.screenPaddingH,
    textAlign: 'center',
    color: Colors.badge.error.text,
  },
  spinner: { padding: Space[2] },
  picture: { backgroundColor: Colors.surface },
  hint: {
    ...Type.body,
    padding: Layout.screenPaddingH,
    textAlign: 'center',
    color: Colors.textSecondary,
  },
});
