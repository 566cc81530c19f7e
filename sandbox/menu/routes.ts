/*
 * Answers the requests that list, save and delete dishes and their categories. A save turns its
 * body into just the members to set with `savedMembers`, which `insert` or `patch` then stores,
 * and replies pass through `dishView`. A dish refers to its category by name and keeps a station
 * of its own, so renaming or deleting a category has to go through the dishes too. Listing isn't a
 * pure read: with `pos=0` it also updates which dishes are hidden for lack of stock.
 */
import { type Static, Type } from '@sinclair/typebox';
import { isAdmin } from '../accounts/rights';
import { ApiError } from '../core/errors';
import { type Call, type RouteDefinition, route } from '../core/route';
import { FilledText, Paging, pageReply } from '../core/schemas';
import { isSameText } from '../core/texts';
import type { World } from '../core/world';
import { blankDish } from './blankDish';
import { suggestIngredients } from './ingredientIdeas';
import { categoryKey } from './names';
import { photoMembers, readPhoto, refusePhoto } from './photos';
import { stationOfCategory } from './stations';
import type { Category, Dish } from './types';
import { byMenuOrder, countSales, dishView, ingredientStates, isHiddenForStock } from './view';

/** Clients send this for a dish without a category. */
const uncategorized = 'Uncategorized';

/** Clients send this for a dish without a place of its own. */
const unsetSortOrder = 999_999;

/**
 * Shared by new dishes and changes. None has a default, because a missing member has to stay
 * recognisable as "not sent"; null for `isVeg` is a value of its own.
 */
const dishMembers = {
  description: Type.Optional(Type.String()),
  category: Type.Optional(Type.String()),
  prepTime: Type.Optional(Type.Number({ minimum: 0 })),
  isVeg: Type.Optional(Type.Union([Type.Boolean(), Type.Null()])),
  isAvailable: Type.Optional(Type.Boolean()),
  sortOrder: Type.Optional(Type.Number()),
  clearImage: Type.Optional(Type.Boolean()),
  imageData: Type.Optional(Type.String()),
};
const Price = Type.Number({ minimum: 0 });
const NewDish = Type.Object({ name: FilledText, price: Price, ...dishMembers });
const DishChange = Type.Object({
  name: Type.Optional(FilledText),
  price: Type.Optional(Price),
  ...dishMembers,
});

/** The category of this name, made when there is none yet. */
function categoryNamed(world: World, restaurantId: string, name: string): Category {
  // A new dish sent without a category arrives here with an empty name and lands in "General".
  const text = name.trim() || 'General';
  return (
    world.categories.all(restaurantId).find((category) => isSameText(category.name, text)) ??
    world.categories.insert({ restaurantId, name: text })
  );
}

/** Where a dish goes. One whose category was deleted keeps the name, and its station, through every save. */
function placeInMenu(
  { world, restaurant }: Call,
  category: string | undefined,
  old?: Dish,
): Partial<Pick<Dish, 'category' | 'kitchenStation'>> {
  // Has to come before the lookup. A dish of the deleted category "Morning" sends that name with
  // each save, and `categoryNamed` would make the category again.
  if (category === undefined || (old && isSameText(category, old.category))) return {};
  if (isSameText(category, uncategorized)) return { category: '', kitchenStation: 'kitchen' };
  const known = categoryNamed(world, restaurant._id, category);
  // Takes the spelling of the category and not of the request: " breakfast" is stored as
  // "Breakfast".
  return { category: known.name, kitchenStation: stationOfCategory(known) };
}

/** The members of a dish that a save sets; what wasn't sent stays as it is. */
function savedMembers(
  call: Call,
  { name, description, category, sortOrder, clearImage, imageData, ...plain }: Static<typeof DishChange>,
  old?: Dish,
): Partial<Dish> {
  const { world, files } = call;
  // An uploaded file wins over Base64 text. A picture that can't be read throws here, before
  // `placeInMenu` may add a category and `photoMembers` deletes the old file, so a refused save
  // leaves nothing half done.
  const photo = files.image ?? (imageData ? readPhoto(imageData) : undefined);
  // A member left out keeps its old value, while one present as undefined clears it; that is how
  // the sort order and the image are removed. `plain` carries price, preparation time, `isVeg` and
  // `isAvailable` as sent. Only `isAvailable: true` lifts the hiding for stock; false leaves that
  // mark as it was.
  return {
    ...plain,
    // No screen has a field for the Hindi name or the description. After a new name the Hindi one would be wrong, so it
    // goes; the description stays.
    ...(name === undefined ? {} : { name: name.trim() }),
    ...(name !== undefined && name.trim() !== old?.name && { nameHi: '' }),
    ...(description && { description }),
    ...placeInMenu(call, category, old),
    ...(sortOrder === undefined ? {} : { sortOrder: sortOrder === unsetSortOrder ? undefined : sortOrder }),
    ...(plain.isAvailable && { hiddenForStock: false }),
    ...photoMembers(world, old?.image, photo, clearImage),
  };
}

/**
 * Counts the sales of the whole restaurant for a single dish, so a list should count once and look
 * up each dish, as the menu route does.
 */
const viewOf = ({ world, restaurant }: Call, dish: Dish) =>
  dishView(world, dish, countSales(world, restaurant._id).get(dish._id) ?? 0);

const CategoryName = Type.Object({ name: FilledText });
const categoryView = (category: Category) => ({
  _id: category._id,
  name: category.name,
  kitchenStation: stationOfCategory(category),
});

function refuseKnownCategory(world: World, restaurantId: string, name: string, own?: Category): void {
  const known = world.categories.all(restaurantId).find((category) => isSameText(category.name, name));
  // `own` lets a category keep its name or change just its case, "desserts" to "Desserts". It is
  // compared by identity, so it must be the stored object and not a copy.
  if (known && known !== own)
    throw new ApiError(409, 'DUPLICATE', `The category "${known.name}" exists already.`);
}

export const menuRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/menu',
    right: 'staff',
    query: Type.Composite([
      Paging,
      Type.Object({ pos: Type.Optional(Type.String()), category: Type.Optional(Type.String()) }),
    ]),
    handle({ world, restaurant, user, query }) {
      // Without `pos=0` no state is worked out and no dish is left out, not even one marked as
      // hidden.
      const stateOf = query.pos === '0' ? ingredientStates(world, restaurant) : undefined;
      const visible = world.dishes.all(restaurant._id).filter((dish) => {
        if (!stateOf) return true;
        const isBlocked = stateOf(dish).ingredientBlocked;
        // Written to the stored dish because the next listing needs it: when dishes don't return
        // by themselves, the mark has to outlast the new stock. It is set before the filter by
        // category, so dishes outside the asked category are kept up to date too.
        dish.hiddenForStock = isHiddenForStock(dish, isBlocked, restaurant.settings.autopilot);
        // Whoever manages the menu also sees dishes that are hidden because an ingredient ran out.
        return !dish.hiddenForStock || isAdmin(user);
      });
      // An empty `category` in the query counts as none and lists everything.
      const asked = query.category ? categoryKey(query.category) : undefined;
      const dishes = visible
        .filter((dish) => asked === undefined || categoryKey(dish.category) === asked)
        .sort(byMenuOrder);
      const sales = countSales(world, restaurant._id);
      return pageReply(
        dishes.map((dish) => dishView(world, dish, sales.get(dish._id) ?? 0, stateOf?.(dish))),
        query,
        200,
      );
    },
  }),
  route({
    method: 'POST',
    path: '/menu',
    right: 'admin',
    multipart: { refusePicture: refusePhoto },
    body: NewDish,
    handle(call) {
      const { world, restaurant, body } = call;
      // Later spreads win: the blank dish, then the restaurant's preparation time, then what was
      // sent.
      const dish = world.dishes.insert({
        ...blankDish,
        restaurantId: restaurant._id,
        prepTime: restaurant.defaultPrepTime,
        ...savedMembers(call, { ...body, category: body.category ?? '' }),
      });
      return viewOf(call, dish);
    },
  }),
  route({
    method: 'PUT',
    path: '/menu/:id',
    // Everybody may mark a dish as sold out.
    right: 'staff',
    multipart: { refusePicture: refusePhoto },
    body: DishChange,
    handle(call) {
      const { world, restaurant, user, params, body } = call;
      const dish = world.dishes.get(restaurant._id, params.id);
      const { isAvailable } = body;
      // Both true and false pass, so staff may also mark a dish as available again.
      if (!isAdmin(user) && isAvailable === undefined) {
        throw new ApiError(403, 'FORBIDDEN', 'Your account may not change the menu.');
      }
      // For staff everything but `isAvailable` is dropped without an error. The files have to be
      // emptied as well, since `savedMembers` takes an uploaded photo from the call and not from
      // the body.
      const members = isAdmin(user)
        ? savedMembers(call, body, dish)
        : savedMembers({ ...call, files: {} }, { isAvailable }, dish);
      return viewOf(call, world.dishes.patch(dish, members));
    },
  }),
  route({
    method: 'DELETE',
    path: '/menu/:id',
    right: 'admin',
    handle({ world, restaurant, params }) {
      const dish = world.dishes.get(restaurant._id, params.id);
      world.dishes.remove(dish);
      if (dish.image) world.files.delete(dish.image);
      // Mappings tie raw materials to the dish by its id and would otherwise point to a dish that
      // is gone.
      for (const mapping of world.mappings.all(restaurant._id)) {
        if (mapping.menuItemId === dish._id) world.mappings.remove(mapping);
      }
    },
  }),
  route({
    method: 'GET',
    path: '/menu/suggestions/:id',
    right: 'inventory',
    handle({ world, restaurant, params }) {
      const dish = world.dishes.get(restaurant._id, params.id);
      const recipe = world.mappings.all(restaurant._id).flatMap(({ menuItemId, rawMaterialId }) => {
        // A mapping whose material no longer exists is skipped. When none is left, the ideas drawn
        // from the dish's name take over.
        const material = menuItemId === dish._id && world.materials.find(restaurant._id, rawMaterialId);
        return material ? [{ name: material.name, unit: material.unit }] : [];
      });
      return { ingredients: recipe.length > 0 ? recipe : suggestIngredients(dish.name) };
    },
  }),

  route({
    method: 'GET',
    path: '/menu/categories',
    right: 'staff',
    handle: ({ world, restaurant }) => world.categories.all(restaurant._id).map(categoryView),
  }),
  route({
    method: 'POST',
    path: '/menu/categories',
    right: 'admin',
    body: CategoryName,
    handle({ world, restaurant, body }) {
      // `categoryNamed` alone would quietly hand back an existing category; checking first turns
      // that into a 409.
      refuseKnownCategory(world, restaurant._id, body.name);
      return categoryView(categoryNamed(world, restaurant._id, body.name));
    },
  }),
  route({
    method: 'PUT',
    path: '/menu/categories/:id',
    right: 'admin',
    body: CategoryName,
    handle({ world, restaurant, params, body }) {
      const category = world.categories.get(restaurant._id, params.id);
      refuseKnownCategory(world, restaurant._id, body.name, category);
      // The old name is read before the patch, because the dishes are still stored under it and
      // are found by it below.
      const [oldName, name] = [category.name, body.name.trim()];
      world.categories.patch(category, { name });
      for (const dish of world.dishes.all(restaurant._id)) {
        if (isSameText(dish.category, oldName)) world.dishes.patch(dish, { category: name });
      }
      return categoryView(category);
    },
  }),
  route({
    method: 'DELETE',
    path: '/menu/categories/:id',
    right: 'admin',
    // The dishes of a deleted category keep its name and station.
    handle({ world, restaurant, params }) {
      const category = world.categories.get(restaurant._id, params.id);
      for (const dish of world.dishes.all(restaurant._id)) {
        if (dish.category === category.name) {
          // The station must be copied while the category still exists, since it may be set on the
          // category itself and couldn't be worked out from the name afterwards.
          world.dishes.patch(dish, { kitchenStation: stationOfCategory(category) });
        }
      }
      world.categories.remove(category);
    },
  }),
];
