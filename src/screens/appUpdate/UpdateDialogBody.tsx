/*
 * Draws the card that offers a new version, with the versions side by side, the release notes, the
 * state of the download and the buttons. The decision, the download and the busy flag come from
 * the update store, while the caller passes in what the buttons do. The download's phase, together
 * with its `error` text, settles which box appears, what the main button says and whether the user
 * may still put the update off. Pausing and resuming go straight to the store from the download
 * box.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { RatioBar } from '@/components/RatioBar';
import type { ApkDownloadProgress } from '@/domain/appUpdate/apkDownload';
import { pauseDownload, resumeDownload, useAppUpdateStore } from '@/domain/appUpdate/appUpdateStore';
import { formatVersionLabel, getLocalVersionCode, getLocalVersionName } from '@/domain/appUpdate/decision';
import { BorderRadius, Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';

interface Props {
  /**
   * Called by the main button under each of its labels: for the first start, for a retry and for
   * going on with the install.
   */
  onUpdate: () => void;
  /** Leave it out for an update that can't wait. */
  onLater?: () => void;
}

/**
 * Works for both kinds of update: the decision in the store picks the wording, and the presence of
 * `onLater` decides whether a second button can appear at all.
 */
export function UpdateDialogBody({ onUpdate, onLater }: Props) {
  const decision = useAppUpdateStore((store) => store.decision);
  const download = useAppUpdateStore((store) => store.download);
  const busy = useAppUpdateStore((store) => store.busy);
  // This must come before the next line, which reads `remote` from the decision: with 'none' there
  // is no update to describe. The hooks stand above it because React needs them to run in the same
  // order at each render.
  if (decision.kind === 'none') return null;
  const { latestVersionCode, latestVersionName, releaseDate, releaseNotes } = decision.remote;
  const isForced = decision.kind === 'force';
  // A paused download counts as loading too. The main button stays disabled and "Later" stays
  // hidden, so the way on is the Resume button in the download box.
  const isLoading = download.phase === 'downloading' || download.phase === 'paused';
  // A completed download can carry a text in `error`. Then the file has arrived but the install
  // still waits for something, so the main button reads 'Continue Install' and "Later" is not
  // offered.
  const isAllowedNext = download.phase === 'completed' && Boolean(download.error);

  return (
    <View style={styles.card}>
      <Text role="heading" style={styles.title}>
        {isForced ? 'Critical Update Required' : 'Update Available'}
      </Text>
      <Text style={styles.text}>
        {isForced
          ? 'A newer version is required to continue using Tavolex.'
          : 'A new Tavolex version is ready to install.'}
      </Text>
      <View style={styles.versions}>
        <Version name="Current" label={formatVersionLabel(getLocalVersionCode(), getLocalVersionName())} />
        <Icon name="arrow-forward" size={IconSize.sm} color={Colors.textHint} />
        <Version name="Latest" label={formatVersionLabel(latestVersionCode, latestVersionName)} isNew />
      </View>
      {releaseDate && <Text style={styles.text}>{`Released ${releaseDate}`}</Text>}
      <View style={styles.notes}>
        <Text style={styles.strong}>What's New</Text>
        {(releaseNotes.length > 0 ? releaseNotes : ['Bug fixes and improvements']).map((note) => (
          <View key={note} style={styles.note}>
            <Icon name="checkmark-circle" size={IconSize.xs} color={Colors.success} />
            <Text style={[styles.text, styles.noteText]}>{note}</Text>
          </View>
        ))}
      </View>
      <DownloadBox download={download} />
      <Button
        label={mainLabel(download)}
        fullWidth
        disabled={isLoading}
        // While it downloads, the progress bar shows, so the button needs no spinner.
        loading={busy && !isLoading}
        onPress={onUpdate}
      />
      {onLater && !isLoading && !isAllowedNext && (
        <Button label="Later" variant="ghost" fullWidth disabled={busy} onPress={onLater} />
      )}
    </View>
  );
}

/**
 * The phase alone isn't enough for the last case: 'completed' with an `error` gives 'Continue
 * Install', but 'completed' without one gives 'Update Now', as does a phase that is not named
 * here.
 */
function mainLabel({ phase, error }: ApkDownloadProgress): string {
  if (phase === 'downloading' || phase === 'paused') return 'Downloading…';
  if (phase === 'failed') return 'Retry Download';
  return phase === 'completed' && error ? 'Continue Install' : 'Update Now';
}

/**
 * One of the two boxes in the row of versions. `isNew` only changes the colour of the label.
 */
const Version = ({ name, label, isNew = false }: { name: string; label: string; isNew?: boolean }) => (
  <View style={styles.version}>
    <Text style={styles.versionName}>{name}</Text>
    <Text style={[styles.strong, isNew && styles.accent]}>{label}</Text>
  </View>
);

/**
 * Shows one of three boxes, or nothing when there is nothing to tell. It gets the download as a
 * prop, so it always agrees with the button below it, which is drawn from the same value.
 */
function DownloadBox({ download: { phase, progressPct, error } }: { download: ApkDownloadProgress }) {
  if (phase === 'downloading' || phase === 'paused') {
    // One box serves both phases, so the bar keeps its place when the user pauses. `progressPct`
    // runs on a scale to 100 and the bar takes a ratio: 45 shows as '45%' and fills 0.45 of it.
    const isPaused = phase === 'paused';
    return (
      <View style={styles.box}>
        <View style={styles.progress}>
          <Text style={[styles.strong, styles.progressText]}>
            {isPaused ? 'Download paused' : 'Downloading update…'}
          </Text>
          <Text style={styles.strong}>{`${progressPct}%`}</Text>
        </View>
        <RatioBar ratio={progressPct / 100} color={Colors.primary} height={8} />
        <Button
          label={isPaused ? 'Resume' : 'Pause'}
          variant="ghost"
          size="sm"
          onPress={isPaused ? resumeDownload : pauseDownload}
          style={styles.steer}
        />
      </View>
    );
  }
  // An empty `error` falls back to the general advice as well, because `||` passes over an empty
  // string.
  if (phase === 'failed') {
    return (
      <View style={[styles.box, styles.failed]}>
        <Text style={[styles.strong, styles.failedText]}>Download failed</Text>
        <Text style={styles.text}>{error || 'Please try again.'}</Text>
      </View>
    );
  }
  // A completed download without a text needs no box. With one, the text is shown in the plain
  // style and not in the red of a failure, since the download itself succeeded.
  if (phase !== 'completed' || !error) return null;
  return (
    <View style={styles.box}>
      <Text style={styles.strong}>Download complete</Text>
      <Text style={styles.text}>{error}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    width: '100%',
    maxWidth: 440,
    gap: Space[3],
    padding: Space[5],
    backgroundColor: Colors.surface,
    borderRadius: BorderRadius.xl,
    boxShadow: '0 12px 32px rgba(12, 74, 110, 0.18)',
  },
  title: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  text: { ...Type.body, color: Colors.textSecondary },
  strong: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  accent: { color: Colors.primary },
  versions: { flexDirection: 'row', alignItems: 'center', gap: Space[2] },
  version: {
    flex: 1,
    gap: Space[0.5],
    padding: Space[3],
    backgroundColor: Colors.surfaceMuted,
    borderRadius: BorderRadius.md,
  },
  versionName: { ...Type.label, color: Colors.textSecondary },
  notes: { gap: Space[1.5] },
  note: { flexDirection: 'row', gap: Space[2] },
  noteText: { flex: 1 },
  box: { ...Frame.md, gap: Space[2], padding: Space[3] },
  progress: { flexDirection: 'row', gap: Space[2] },
  progressText: { flex: 1 },
  steer: { alignSelf: 'flex-start' },
  failed: { borderColor: Colors.error, backgroundColor: Colors.errorBg },
  failedText: { color: Colors.badge.error.text },
});
