import { useTranslation } from '@/i18n';
import { useIsOnline } from '@/server/offline/useIsOnline';
import { ErrorState } from './ErrorState';

interface Props {
  title: string;
  /** Else it says so when the device has no network. */
  subtitle?: string;
  onRetry: () => void;
}

/** Stands in place of what could not be loaded: never an empty list, never a form with made-up values. */
export function RetryState({ subtitle, ...props }: Props) {
  const { t } = useTranslation();
  const isOnline = useIsOnline();
  return (
    <ErrorState
      {...props}
      subtitle={subtitle ?? (isOnline ? undefined : t.loadOffline)}
      retryLabel={t.tableRetry}
    />
  );
}
