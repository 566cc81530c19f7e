import { type ReactNode, useEffect, useState } from 'react';
import { Modal, StyleSheet, View } from 'react-native';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { useJustChangedScreen } from '@/platform/changedScreen';
import { noteOpenedWindow } from '@/platform/openedWindows';
import { useTakesPresses } from '@/platform/useTakesPresses';
import { ToastHost } from './ToastHost';

interface Props {
  /** The Back key. */
  onRequestClose: () => void;
  /** The window's name for screen readers. */
  accessibilityLabel?: string;
  fades?: boolean;
  /** False while it leaves the screen: what lies in it takes no more presses. */
  open?: boolean;
  /** How long what lies in it moves when it comes; presses count from shortly after. */
  arrivalMs?: number;
  children: ReactNode;
}

const FADE_MS = 300;

/**
 * A transparent window over the whole screen, status bar included. Toasts show above what lies in it. One that opens
 * while the app is locked waits, or it would lie above the lock.
 */
export function ModalLayer({
  onRequestClose,
  accessibilityLabel,
  fades = false,
  open = true,
  arrivalMs = fades ? FADE_MS : 0,
  children,
}: Props) {
  const isLocked = useAppLockStore(({ locked }) => locked);
  const [mayShow, setMayShow] = useState(!isLocked);
  if (!isLocked && !mayShow) setMayShow(true);
  const isJustChanged = useJustChangedScreen();
  const takesPresses = useTakesPresses(open && mayShow, arrivalMs) && !isJustChanged;
  useEffect(() => {
    if (mayShow) noteOpenedWindow();
  }, [mayShow]);
  if (!mayShow) return null;
  return (
    <Modal
      transparent
      animationType={fades ? 'fade' : 'none'}
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={accessibilityLabel}
      onRequestClose={() => {
        if (open) onRequestClose();
      }}
    >
      <View
        style={[styles.content, { pointerEvents: takesPresses ? 'auto' : 'none' }]}
        // A finger can be down before the device has heard of the line above.
        onStartShouldSetResponderCapture={() => !takesPresses}
      >
        {children}
        {/* In a browser, what lies in a view that takes no presses can take them all the same. */}
        <View style={[StyleSheet.absoluteFill, { pointerEvents: takesPresses ? 'none' : 'auto' }]} />
      </View>
      <ToastHost />
    </Modal>
  );
}

const styles = StyleSheet.create({ content: { flex: 1 } });
