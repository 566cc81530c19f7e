/*
 * A round close button whose label falls back to the translated word for closing.
 */
import { useTranslation } from '@/i18n';
import { RoundButton } from './RoundButton';

export function CloseButton({ label, onPress }: { label?: string; onPress: () => void }) {
  const { t } = useTranslation();
  return <RoundButton icon="close" label={label ?? t.close} onPress={onPress} />;
}
