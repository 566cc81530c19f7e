import { type ReactNode, useEffect, useState } from 'react';
import { Modal } from 'react-native';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { noteOpenedWindow } from '@/platform/openedWindows';
import { useArrival } from '@/platform/secondTap';
import { TouchArea } from '@/platform/TouchArea';
import { ToastHost } from './ToastHost';

interface Props {
  /** The Back key. */
  onRequestClose: () => void;
  /** The window's name for screen readers. */
  accessibilityLabel?: string;
  fades?: boolean;
  /** False while it leaves the screen: what lies in it takes no more presses. */
  open?: boolean;
  children: ReactNode;
}

/**
 * A transparent window over the whole screen, status bar included. Toasts show above what lies in it. One that opens
 * while the app is locked waits, or it would lie above the lock.
 */
export function ModalLayer({
  onRequestClose,
  accessibilityLabel,
  fades = false,
  open = true,
  children,
}: Props) {
  const isLocked = useAppLockStore(({ locked }) => locked);
  const [mayShow, setMayShow] = useState(!isLocked);
  if (!isLocked && !mayShow) setMayShow(true);
  useArrival(open && mayShow);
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
      <TouchArea isLeaving={!open}>{children}</TouchArea>
      <ToastHost />
    </Modal>
  );
}
