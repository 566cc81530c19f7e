import { createContext, useContext } from 'react';
import { useWindowDimensions } from 'react-native';

/** How high the part of a list is that its head leaves free. */
export const ListRoom = createContext(Number.POSITIVE_INFINITY);

const PICTURE = 140;
const WORDS = 140;

/** Whether a view that stands in place of records has room for its words only. A picture would push them out of sight. */
export function useWordsOnly(): boolean {
  const { fontScale } = useWindowDimensions();
  return useContext(ListRoom) < PICTURE + WORDS * fontScale;
}
