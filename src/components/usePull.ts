import { useEffect, useRef, useState } from 'react';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { useTranslation } from '@/i18n';
import { isRecord } from '@/utils/serverValues';

/**
 * For a list or page that is pulled down. The spinner shows for the pull only, not for loads in the background. If
 * the pull fails a toast says so: the old data would otherwise pass for new.
 */
export function usePull(refresh: () => unknown) {
  const { t } = useTranslation();
  const [pulling, setPulling] = useState(false);
  const mounted = useRef(true);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);

  const onRefresh = () => {
    setPulling(true);
    const tell = (failed: boolean) => {
      if (!mounted.current) return;
      setPulling(false);
      if (failed) showToastFailure({ title: t.refreshFailed });
    };
    Promise.resolve(refresh()).then(
      (result) => tell([result].flat().some((load) => isRecord(load) && load.isError === true)),
      () => tell(true),
    );
  };
  return { refreshing: pulling, onRefresh };
}
