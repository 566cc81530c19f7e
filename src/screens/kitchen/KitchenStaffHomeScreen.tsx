import { MissingView } from '@/screens/frame/MissingView';

export const KitchenStaffHomeScreen = () => <MissingView title="Kitchen" />;
