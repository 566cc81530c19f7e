import { useEffect } from 'react';

let openForms = 0;

/** Whether a form is open that holds changes nobody has saved. What isn't asked for must not close it. */
export const hasTypedChanges = (): boolean => openForms > 0;

/** Call it in each form. */
export function useTypedChanges(hasChanges: boolean): void {
  useEffect(() => {
    if (!hasChanges) return;
    openForms += 1;
    return () => {
      openForms -= 1;
    };
  }, [hasChanges]);
}
