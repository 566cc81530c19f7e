import { useState } from 'react';
import { generateIngredientsFromMenu, NOTHING_GENERATED } from '@/domain/inventory/generateFromMenu';
import { useTranslation } from '@/i18n';
import { sanitizeUserFacingError } from '@/server/http/errors';

export type Generation = ReturnType<typeof useGeneration>;

/** Creates ingredients from the menu. Keep it outside the sheet: the run goes on, and its result stays, when that closes. */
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
