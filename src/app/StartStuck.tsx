import { StyleSheet } from 'react-native';
import { ErrorState } from '@/components/ErrorState';
import { useTranslation } from '@/i18n';

/** In place of a splash screen that would never go. */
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
