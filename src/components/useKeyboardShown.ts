import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';

/** Never in a browser, which has no events for it. */
export function useKeyboardShown(): boolean {
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    const watches = [
      Keyboard.addListener('keyboardDidShow', () => setShown(true)),
      Keyboard.addListener('keyboardDidHide', () => setShown(false)),
    ];
    return () => {
      for (const watch of watches) watch.remove();
    };
  }, []);
  return isShown;
}
