import { useEffect, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { create } from 'zustand';
import { useToastStore } from '@/domain/notifications/toastStore';
import { ToastSlide } from './ToastSlide';

/** The ids of the hosts on the screen; the last one lies on top. */
const useHosts = create<{ ids: readonly string[] }>()(() => ({ ids: [] }));

/**
 * Shows the current toast above everything else. The app's root has a host, and so has each modal window, because
 * windows lie above the root. Only the topmost host shows the toast.
 */
export function ToastHost() {
  const id = useId();
  const insets = useSafeAreaInsets();
  const isTopmost = useHosts(({ ids }) => ids.at(-1) === id);
  const toast = useToastStore(({ queue }) => queue[0]);
  const shift = useToastStore((store) => store.shift);

  useEffect(() => {
    useHosts.setState(({ ids }) => ({ ids: [...ids, id] }));
    return () => useHosts.setState(({ ids }) => ({ ids: ids.filter((other) => other !== id) }));
  }, [id]);

  if (!toast || !isTopmost) return null;
  return (
    <View style={[styles.layer, { paddingTop: insets.top + 10 }]}>
      <View style={styles.card}>
        <ToastSlide key={toast.id} payload={toast} onExited={shift} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    pointerEvents: 'box-none',
    zIndex: 1000,
    elevation: 1000,
    alignItems: 'center',
    paddingHorizontal: 14,
  },
  card: { pointerEvents: 'box-none', width: '100%', maxWidth: 420 },
});
