/*
 * Fixes the floating button to its round form and passes the accessibility label on as its label.
 */
import { FloatingButton } from '@/components/FloatingButton';

interface Props {
  accessibilityLabel: string;
  onPress: () => void;
}

export const InventoryFab = ({ accessibilityLabel, onPress }: Props) => (
  <FloatingButton round label={accessibilityLabel} onPress={onPress} />
);
