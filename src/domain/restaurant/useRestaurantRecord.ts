import { shortAtFirst } from '@/server/cache/firstTry';
import { useFreshQuery } from '@/server/cache/useFreshQuery';
import { fetchRestaurant } from './profile';
import { RESTAURANT, readRestaurant } from './readRestaurant';

/** The restaurant's record for a form. Without an answer there is nothing to change. */
export const useRestaurantRecord = (enabled = true) =>
  useFreshQuery({
    queryKey: [RESTAURANT, 'profile'],
    enabled,
    async queryFn(context) {
      const record = await fetchRestaurant(shortAtFirst(context));
      if (!record) throw new Error('Restaurant profile not found');
      return readRestaurant(record);
    },
  });
