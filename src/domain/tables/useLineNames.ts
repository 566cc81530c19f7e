import { displayMenuItemName } from '@/domain/menu/displayNames';
import { useMenuItems } from '@/domain/menu/useMenu';
import { soldSize } from '@/domain/orders/rules/printableNames';
import type { CartLine } from '@/domain/orders/types';
import { useTranslation } from '@/i18n';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { entityId } from '@/utils/ids';

/** What a table's lines are called on screen. Those that the server sends back have lost their Hindi name: the menu has it. */
export function useLineNames(): (line: CartLine) => string {
  const { language } = useTranslation();
  const restaurantId = useAuthStore(({ user }) => restaurantIdOf(user));
  const { all } = useMenuItems(language === 'hi' ? restaurantId : null);
  const menu = new Map(all.map((dish) => [entityId(dish), dish]));
  return ({ menuItem }) => {
    const name = displayMenuItemName(menuItem, language);
    const dish = menu.get(entityId(menuItem));
    if (!dish || name !== menuItem.name) return name;
    const nameOnMenu = displayMenuItemName(dish, language);
    return nameOnMenu === dish.name ? name : nameOnMenu + soldSize(dish.name, menuItem.name);
  };
}
