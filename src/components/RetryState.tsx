import { useTranslation } from '@/i18n';
import { ErrorState } from './ErrorState';

interface Props {
  title: string;
  subtitle?: string;
  onRetry: () => void;
}

/** Stands in place of what could not be loaded: never an empty list, never a form with made-up values. */
export function RetryState(props: Props) {
  const { t } = useTranslation();
  return <ErrorState {...props} retryLabel={t.tableRetry} />;
}
