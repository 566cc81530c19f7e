import { type ReactNode, useEffect, useState } from 'react';
import { Modal } from 'react-native';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { noteOpenedWindow } from '@/platform/openedWindows';
import { useArrival } from '@/platform/secondTap';
import { TouchArea } from '@/platform/TouchArea';
import { ToastHost } from './ToastHost';

interface Props {
  /** Called for the Back key. */
  onRequestClose: () => void;
  /** The window's name for screen readers. */
  accessibilityLabel?: string;
  fades?: boolean;
  slides?: boolean;
  /** False while the window's content slides away: it takes no more presses then. */
  open?: boolean;
  children: ReactNode;
}

/**
 * A transparent window over the whole screen, status bar included, with toasts above its content. If it is opened
 * while the app is locked, it shows after the unlock: before, it would cover the lock.
 */
export function ModalLayer({
  onRequestClose,
  accessibilityLabel,
  fades = false,
  slides = false,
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
      animationType={slides ? 'slide' : fades ? 'fade' : 'none'}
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
