import { useEffect, useRef, useState } from 'react';
import { showToastFailure } from '@/domain/notifications/toastStore';
import { useTranslation } from '@/i18n';
import { isRecord } from '@/utils/serverValues';

/**
 * Whoever pulls sees a spinner for that pull only, not for each load in the background, and is told when it brought
 * nothing: what stands there looks as new as before.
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
