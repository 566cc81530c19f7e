import { useEffect, useState } from 'react';
import { useMenuImageDisplayUri } from '@/domain/menu/useMenuImageDisplayUri';
import { Picture } from '@/platform/picture';
import { whenListsRest } from './listRest';

/**
 * A dish's photo, laid over what stands for it until it has come, or for good if it never comes. Those of dishes that fly
 * past are not loaded: they would only make the list stutter. Give it the picture as key.
 */
export function DishPicture({ picture, opacity }: { picture: string; opacity?: number }) {
  const { uri } = useMenuImageDisplayUri(picture);
  const [isDue, setDue] = useState(false);
  useEffect(() => whenListsRest(() => setDue(true)), []);
  return isDue && uri ? <Picture uri={uri} opacity={opacity} /> : null;
}
