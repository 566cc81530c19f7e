import { StyleSheet } from 'react-native';
import { ErrorState } from '@/components/ErrorState';
import { useTranslation } from '@/i18n';

/**
 * Shown when the device can't tell who is signed in or whether the app is locked, in place of an endless splash
 * screen.
 */
export function StartStuck({ onTryAgain }: { onTryAgain: () => void }) {
  const { t } = useTranslation();
  return (
    <ErrorState
      title={t.startStuck}
      subtitle={t.startStuckAdvice}
      retryLabel={t.retry}
      onRetry={onTryAgain}
      style={styles.screen}
    />
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
