/*
 * Shows a `MissingView` under the title of the route it was opened as, with a way back.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useTranslation } from '@/i18n';
import { MissingView } from '@/screens/frame/MissingView';
import { type HeaderRoute, screens } from './screens';

/** Stands in for a screen that isn't there yet. */
export function MissingScreen() {
  const navigation = useNavigation();
  // The name is cast unchecked below: it must have an entry in `screens`, or reading `title`
  // throws.
  const { name, params } = useRoute();
  const { t } = useTranslation();
  return (
    <MissingView title={screens[name as HeaderRoute].title(t, params)} onBack={() => navigation.goBack()} />
  );
}
