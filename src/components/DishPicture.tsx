import { useEffect, useState } from 'react';
import { useMenuImageDisplayUri } from '@/domain/menu/useMenuImageDisplayUri';
import { Picture } from '@/platform/picture';
import { whenListsRest } from './listRest';

/**
 * A dish's photo. It lies over a placeholder, which shows until the photo has come, or for good if it never comes.
 * While somebody scrolls fast, the photos of the dishes that pass aren't loaded: the list would stutter. Give it
 * `key={picture}`.
 */
export function DishPicture({ picture, opacity }: { picture: string; opacity?: number }) {
  const { uri } = useMenuImageDisplayUri(picture);
  const [isDue, setDue] = useState(false);
  useEffect(() => whenListsRest(() => setDue(true)), []);
  return isDue && uri ? <Picture uri={uri} opacity={opacity} /> : null;
}
