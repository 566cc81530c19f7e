import { useQuery } from '@tanstack/react-query';
import { fetchRestaurant } from './profile';
import { RESTAURANT, readRestaurant } from './readRestaurant';

/** The restaurant's record as the server has it now, for a form. Without it there is nothing to change. */
export const useRestaurantRecord = (enabled = true) =>
  useQuery({
    queryKey: [RESTAURANT, 'profile'],
    enabled,
    gcTime: 0,
    async queryFn() {
      const record = await fetchRestaurant();
      if (!record) throw new Error('Restaurant profile not found');
      return readRestaurant(record);
    },
  });
