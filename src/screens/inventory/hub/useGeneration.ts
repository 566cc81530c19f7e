import { useState } from 'react';
import { generateIngredientsFromMenu, NOTHING_GENERATED } from '@/domain/inventory/generateFromMenu';
import { useTranslation } from '@/i18n';
import { sanitizeUserFacingError } from '@/server/http/errors';

export type Generation = ReturnType<typeof useGeneration>;

/** A run that makes ingredients of the menu. It goes on, and its outcome stays, while its sheet is closed. */
export function useGeneration() {
  const { t } = useTranslation();
  const [isRunning, setRunning] = useState(false);
  const [progress, setProgress] = useState(NOTHING_GENERATED);
  const [error, setError] = useState('');
  const start = async () => {
    if (isRunning) return;
    setRunning(true);
    setError('');
    await generateIngredientsFromMenu(setProgress).catch((failure) =>
      setError(sanitizeUserFacingError(failure, t.generateIngredientsFailed)),
    );
    setRunning(false);
  };
  return { isRunning, progress, error, start };
}
