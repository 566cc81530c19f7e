import { MissingTab } from '@/screens/frame/MissingView';

export const OrdersScreen = MissingTab;
