/*
 * Presets the empty state for lists: compact, and filling the free space.
 */
import type { ComponentProps } from 'react';
import { EmptyState } from './EmptyState';

/**
 * Leaves out both presets, so that callers can't override them.
 */
type Props = Omit<ComponentProps<typeof EmptyState>, 'embedded' | 'compact'>;

export const EmptyList = (props: Props) => <EmptyState embedded compact {...props} />;
