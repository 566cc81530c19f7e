import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';

/** Always false in a browser, which sends no events for its keyboard. */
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
