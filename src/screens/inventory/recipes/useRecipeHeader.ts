/*
 * Titles the screen after the dish, or generally if it has no name, and passes the save button on.
 */
import { formatMsg, useTranslation } from '@/i18n';
import { type SaveButton, useFormHeader } from '../kit/useFormHeader';

export function useRecipeHeader(name: string, button: SaveButton) {
  const { t } = useTranslation();
  useFormHeader(name ? formatMsg(t.recipeScreenTitleNamed, { name }) : t.recipeScreenTitle, button);
}
