import { useTranslation } from '@/i18n';
import { RoundButton } from './RoundButton';

/** The round cross in the corner of a window. */
export function CloseButton({ label, onPress }: { label?: string; onPress: () => void }) {
  const { t } = useTranslation();
  return <RoundButton icon="close" label={label ?? t.close} onPress={onPress} />;
}
