import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useLayoutEffect } from 'react';

/** Puts buttons at the end of the header that the screen's route has. */
export function useHeaderRight(right: ReactNode): void {
  const navigation = useNavigation();
  useLayoutEffect(() => {
    navigation.setOptions({ headerRight: right ? () => right : undefined });
  }, [navigation, right]);
}
