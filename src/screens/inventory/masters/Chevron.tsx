/*
 * A small forward arrow in the hint colour for tappable cards.
 */
import { Icon } from '@/components/Icon';
import { Colors, IconSize } from '@/theme';

export const Chevron = () => <Icon name="chevron-forward" size={IconSize.sm} color={Colors.textHint} />;
