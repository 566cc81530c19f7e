import type { ReactNode } from 'react';
import { Modal } from 'react-native';
import { ToastHost } from './ToastHost';

interface Props {
  /** The Back key. */
  onRequestClose: () => void;
  /** The window's name for screen readers. */
  accessibilityLabel?: string;
  fades?: boolean;
  children: ReactNode;
}

/** A transparent window over the whole screen, status bar included. Toasts show above what lies in it. */
export function ModalLayer({ onRequestClose, accessibilityLabel, fades = false, children }: Props) {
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
