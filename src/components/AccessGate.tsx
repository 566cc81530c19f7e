import type { ReactNode } from 'react';
import { AccessDeniedAdmin, type AccessDeniedProps } from './AccessDeniedAdmin';

/**
 * Stands around a screen's content and decides once whether this user sees it. To others the content is never mounted,
 * so none of its queries run.
 */
export function AccessGate({
  allowed,
  children,
  ...denied
}: AccessDeniedProps & { allowed: boolean; children: ReactNode }) {
  return allowed ? children : <AccessDeniedAdmin {...denied} />;
}
