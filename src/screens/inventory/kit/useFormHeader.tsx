import { HeaderButton } from '@/components/HeaderButton';
import { useScreenHeader } from '@/components/ScreenHeader';
import { useTranslation } from '@/i18n';

export interface SaveButton {
  disabled?: boolean;
  loading?: boolean;
  onPress?: () => void;
}

/** The header of a form, with the button that saves it. */
export function useFormHeader(title: string, { onPress = () => {}, ...button }: SaveButton) {
  const { t } = useTranslation();
  useScreenHeader({ title, right: <HeaderButton label={t.saveChanges} onPress={onPress} {...button} /> });
}
