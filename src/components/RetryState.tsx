import { useTranslation } from '@/i18n';
import { useHasInternet } from '@/server/offline/internet';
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
  const hasInternet = useHasInternet();
  return (
    <ErrorState
      {...props}
      subtitle={subtitle ?? (hasInternet ? undefined : t.loadOffline)}
      retryLabel={t.tableRetry}
    />
  );
}
