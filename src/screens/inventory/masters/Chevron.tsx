import { Icon } from '@/components/Icon';
import { Colors, IconSize } from '@/theme';

/** On a card that leads somewhere. */
export const Chevron = () => <Icon name="chevron-forward" size={IconSize.sm} color={Colors.textHint} />;
