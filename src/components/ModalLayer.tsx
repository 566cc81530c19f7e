import { type ReactNode, useState } from 'react';
import { Modal } from 'react-native';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { ToastHost } from './ToastHost';

interface Props {
  /** The Back key. */
  onRequestClose: () => void;
  /** The window's name for screen readers. */
  accessibilityLabel?: string;
  fades?: boolean;
  children: ReactNode;
}

/**
 * A transparent window over the whole screen, status bar included. Toasts show above what lies in it. One that opens
 * while the app is locked waits, or it would lie above the lock.
 */
export function ModalLayer({ onRequestClose, accessibilityLabel, fades = false, children }: Props) {
  const isLocked = useAppLockStore(({ locked }) => locked);
  const [mayShow, setMayShow] = useState(!isLocked);
  if (!isLocked && !mayShow) setMayShow(true);
  if (!mayShow) return null;
  return (
    <Modal
      transparent
      animationType={fades ? 'fade' : 'none'}
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={accessibilityLabel}
      onRequestClose={onRequestClose}
    >
      {children}
      <ToastHost />
    </Modal>
  );
}
