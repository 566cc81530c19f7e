import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/i18n';
import type { IllustrationSceneKey } from './illustrations';
import type { Load } from './Load';
import { RetryState } from './RetryState';
import { TavolPremiumLoader } from './TavolPremiumLoader';

export interface LoadTexts {
  /** Shown while it loads: "Loading vendors…". */
  loading: string;
  /** What stands above "Retry" when the load failed. */
  failed?: string;
  /** The picture while it loads. */
  scene?: IllustrationSceneKey;
}

interface Props<Data> extends LoadTexts {
  load: Load<Data>;
  children: (data: Data) => ReactNode;
}

/** Shows a loader or "Retry" until data has come, then the content. The content stays when a later load fails. */
export function Loaded<Data>({ load, children, ...texts }: Props<Data>) {
  if (load.data !== undefined) return children(load.data);
  return (
    <View style={styles.screen}>
      <NotLoaded load={load} {...texts} />
    </View>
  );
}

/** Stands in place of data that has never come: a loader while the load runs, "Retry" after it has failed. */
export function NotLoaded({ load, loading, failed, scene }: LoadTexts & { load: Load<unknown> }) {
  const { t } = useTranslation();
  if (!load.isError) return <TavolPremiumLoader embedded compact title={loading} scene={scene} />;
  return (
    <View style={styles.failed}>
      <RetryState title={failed ?? t.loadFailed} onRetry={() => void load.refetch()} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'center' },
  failed: { flexGrow: 1, justifyContent: 'center' },
});
