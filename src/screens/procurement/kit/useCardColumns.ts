import { useWindowDimensions } from 'react-native';

/** How many cards of a list stand side by side. */
export const useCardColumns = () => (useWindowDimensions().width >= 720 ? 2 : 1);
