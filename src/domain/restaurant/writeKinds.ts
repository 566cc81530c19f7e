import { refetchLists } from '@/server/cache/refetchLists';
import { defineWrites, type MeantChange } from '@/server/offline/writeKinds';
import { SIGNED_IN, useAuthStore } from '@/server/session/authStore';
import { entityId } from '@/utils/ids';
import { isRecord } from '@/utils/serverValues';
import { RESTAURANT, readRestaurant } from './readRestaurant';

/** The signed-in user carries the restaurant's record, too. */
const refresh = () => {
  refetchLists(RESTAURANT);
  void useAuthStore.getState().refreshUser();
};

/** The reply has the record, and who saves it takes it over. */
const isTold = () => true;

/** One address stands for each user's own record. */
const showOwn = (user: unknown, { account, body }: MeantChange): unknown =>
  isRecord(user) && entityId(user) === account?.userId ? { ...user, ...body } : user;

defineWrites(
  { route: 'PUT /restaurant', shownIn: [RESTAURANT], read: readRestaurant, refresh, isWhole: isTold },
  {
    route: 'PUT /auth/profile',
    shownIn: SIGNED_IN,
    show: showOwn,
    foundIn: '/auth/me',
    refresh,
    isWhole: isTold,
  },
);
