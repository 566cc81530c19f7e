import { Pill } from '@/components/Pill';
import { Colors } from '@/theme';

const LOOK = { bg: Colors.primarySubtle, fg: Colors.primary };

/** How many records a row leads to. */
export const CountBadge = ({ count }: { count: number }) => <Pill label={String(count)} look={LOOK} />;
