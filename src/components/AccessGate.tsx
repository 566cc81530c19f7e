import type { ReactNode } from 'react';
import { AccessDeniedAdmin, type AccessDeniedProps } from './AccessDeniedAdmin';

/** Decides once whether this user sees its content. For others it is never mounted, so none of its queries run. */
export function AccessGate({
  allowed,
  children,
  ...denied
}: AccessDeniedProps & { allowed: boolean; children: ReactNode }) {
  return allowed ? children : <AccessDeniedAdmin {...denied} />;
}
