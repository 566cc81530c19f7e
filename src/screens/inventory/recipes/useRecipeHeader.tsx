/*
 * Sets the screen's title, with the dish's name if there is one, and a save button on its right.
 */
import { HeaderButton } from '@/components/HeaderButton';
import { useScreenHeader } from '@/components/ScreenHeader';
import { formatMsg, useTranslation } from '@/i18n';

interface SaveButton {
  disabled?: boolean;
  loading?: boolean;
  onPress?: () => void;
}

/**
 * Without an onPress the button is still shown, but a tap does nothing.
 */
export function useRecipeHeader(name: string, { onPress = () => {}, ...button }: SaveButton) {
  const { t } = useTranslation();
  useScreenHeader({
    title: name ? formatMsg(t.recipeScreenTitleNamed, { name }) : t.recipeScreenTitle,
    right: <HeaderButton label={t.saveChanges} onPress={onPress} {...button} />,
  });
}
