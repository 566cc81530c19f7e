/*
 * Sends the change that makes a dish available and tells staff how it ended. The id is marked busy
 * first, then the change is sent and, if it was saved, the menu is fetched again before the mark
 * goes. Only then is the newest copy of the dish checked for a blocking ingredient, since a dish
 * can be switched on and still lack stock.
 */
import { useCallback, useState } from 'react';
import { itemId } from '@/domain/menu/accessors';
import { cachedDishes, refreshMenuQueries } from '@/domain/menu/cachedMenu';
import { setMenuItemAvailable } from '@/domain/menu/changes';
import { displayMenuItemName } from '@/domain/menu/displayNames';
import { blockingIngredient } from '@/domain/menu/stockStatus';
import type { MenuItem } from '@/domain/menu/types';
import { showToastQueued } from '@/domain/notifications/toastStore';
import { formatMsg, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { explainFailure } from '@/server/http/errors';

/** Puts paused dishes back on sale; `busyIds` are those on their way. */
export function useMarkAvailable(restaurantId: string) {
  const { t, language } = useTranslation();
  // A set, because several dishes can be on their way at the same time.
  const [busyIds, setBusyIds] = useState<ReadonlySet<string>>(new Set());

  const markAvailable = useCallback(
    async (item: MenuItem) => {
      const id = itemId(item);
      // Built from the current state, not from the `busyIds` of this render, so overlapping calls
      // don't undo each other's marks. React also needs a new set to notice the change.
      setBusyIds((ids) => new Set([...ids, id]));
      const result = await setMenuItemAvailable(item, true);
      // A delivery that another device took in may have freed the dish meanwhile.
      if (result.outcome === 'saved') await refreshMenuQueries(restaurantId);
      setBusyIds((ids) => new Set([...ids].filter((other) => other !== id)));
      // `item` dates from the tap and may be out of date. It serves only when the cache no longer
      // holds the dish.
      const newest = cachedDishes(restaurantId).find((dish) => itemId(dish) === id) ?? item;
      const ingredient = blockingIngredient(newest);
      // Null means that nothing blocks the dish. An empty name still counts as blocked, and the
      // message then uses a general word for the ingredient.
      if (result.outcome !== 'failed' && ingredient !== null) {
        const lack = {
          ingredient: ingredient || t.recipeIngredientsSection,
          stock: t.stockNotEnough,
          dish: displayMenuItemName(item, language),
        };
        await dialogs.alert(t.menuAlertTitle, formatMsg(t.dishLacksStock, lack));
        return;
      }
      // Reached only without a blocking ingredient, so a queued change shows either the alert or
      // this toast, not both.
      if (result.outcome === 'queued') showToastQueued();
      if (result.outcome !== 'failed') return;
      await dialogs.alert(t.menuAlertTitle, explainFailure(result.error, t.updateAvailabilityFailed));
    },
    [restaurantId, t, language],
  );
  return { busyIds, markAvailable };
}
