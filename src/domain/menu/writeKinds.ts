import { refetchLists } from '@/server/cache/refetchLists';
import { defineWrites } from '@/server/offline/writeKinds';
import { formatRupees } from '@/utils/money';
import { formatDecimal, textOf } from '@/utils/serverValues';
import { inOneForm, shownMembers } from './saveItem';

/** Dishes carry the name of their category, and a dish with a new one makes it. */
const refresh = () => refetchLists('categories', 'menu');

const dishes = { shownIn: ['menu'], refresh };
const categories = { shownIn: ['categories'], refresh };

defineWrites(
  {
    route: 'POST /menu',
    ...dishes,
    words: ({ body }) => `${textOf(body.name)} · ${formatRupees(formatDecimal(body.price))}`,
  },
  {
    route: 'PUT /menu/:id',
    ...dishes,
    members: shownMembers,
    read: inOneForm,
    // A single dish has no route of its own, and the menu may be long.
    foundIn: '/menu?limit=10000',
    // These two change nothing but what is shown. Staff switch dishes off and on all day, and to read a thousand dishes anew
    // each time takes long.
    isWhole: (body) => Object.keys(body).every((name) => name === 'isAvailable' || name === 'sortOrder'),
  },
  { route: 'DELETE /menu/:id', ...dishes },
  { route: 'POST /menu/categories', ...categories },
  { route: 'PUT /menu/categories/:id', ...categories, foundIn: '/menu/categories' },
  { route: 'DELETE /menu/categories/:id', ...categories },
  { route: 'POST /menu/categories/move-items', refresh },
);
