import type { ComponentProps } from 'react';
import { EmptyState } from './EmptyState';

type Props = Omit<ComponentProps<typeof EmptyState>, 'embedded' | 'compact'>;

/** Says that a list has no rows, in their place. */
export const EmptyList = (props: Props) => <EmptyState embedded compact {...props} />;
