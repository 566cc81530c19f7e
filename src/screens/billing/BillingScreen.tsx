import { MissingTab } from '@/screens/frame/MissingView';

export const BillingScreen = MissingTab;
