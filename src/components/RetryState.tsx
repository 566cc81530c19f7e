import { useTranslation } from '@/i18n';
import { useIsOnline } from '@/server/offline/useIsOnline';
import { ErrorState } from './ErrorState';

interface Props {
  title: string;
  /** By default it says whether the device is offline. */
  subtitle?: string;
  onRetry: () => void;
}

/** For what could not be loaded. An empty list or a form with default values would tell the user something untrue. */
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
