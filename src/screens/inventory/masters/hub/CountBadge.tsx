/*
 * Shows a number as a pill, and a zero like any other.
 */
import { Pill } from '@/components/Pill';
import { Colors } from '@/theme';

const LOOK = { bg: Colors.primarySubtle, fg: Colors.primary };

export const CountBadge = ({ count }: { count: number }) => <Pill label={String(count)} look={LOOK} />;
