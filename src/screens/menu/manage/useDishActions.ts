/*
 * Carries out what a card's buttons ask for: it opens screens, or runs a write and reports how it
 * ended. Writes go through `run`, which locks the dish for that kind of job, publishes the lock as
 * `busy`, waits, unlocks and then shows a toast or an alert where one is due. `menuRows` reads
 * `busy` to set the flags of the cards. Nothing here changes the list itself.
 */
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { itemId } from '@/domain/menu/accessors';
import { deleteMenuItem, setMenuItemAvailable } from '@/domain/menu/changes';
import { displayMenuItemName } from '@/domain/menu/displayNames';
import { moveMenuItem, pinMenuItem } from '@/domain/menu/moves';
import { shownPrice } from '@/domain/menu/options';
import type { MenuItem } from '@/domain/menu/types';
import { showToastDone, showToastQueued } from '@/domain/notifications/toastStore';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { isSecondTap } from '@/platform/secondTap';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { userConfirms } from '@/platform/userConfirms';
import { explainFailure } from '@/server/http/errors';
import type { WriteOutcome } from '@/server/offline/writeOutcome';

export interface DishActions {
  open: (item: MenuItem) => void;
  openRecipe: (item: MenuItem) => void;
  setAvailable: (item: MenuItem, isAvailable: boolean) => void;
  /**
   * `passed` is the neighbour that the dish changes places with.
   */
  move: (item: MenuItem, passed: MenuItem, direction: 'up' | 'down') => void;
  pin: (item: MenuItem) => void;
  remove: (item: MenuItem) => void;
}

/** What the buttons of a dish's card do. `busy` names the running jobs, such as "move" with the dish's id. */
export function useDishActions(restaurantId: string): { busy: ReadonlySet<string>; actions: DishActions } {
  const navigation = useNavigation();
  const { t, language } = useTranslation();
  const [busy, setBusy] = useState<ReadonlySet<string>>(new Set());
  const running = useRef(new Set<string>());

  /** One job of a kind for each dish. `running` is a ref: a second tap can come before `busy` is drawn. */
  async function run(
    job: 'switch' | 'move' | 'delete',
    items: readonly MenuItem[],
    work: () => Promise<WriteOutcome<unknown>>,
    texts: { failed: string; done?: string },
  ): Promise<void> {
    // The same wording as `menuRows` looks up: a move of dish 7 past dish 8 gives 'move 7' and
    // 'move 8', so both cards rest.
    const jobs = items.map((item) => `${job} ${itemId(item)}`);
    // One shared dish is enough to drop the whole job without a message, so while 7 passes 8, 8
    // can't pass 9. A pin is a 'move' too and is held back likewise.
    if (jobs.some((name) => running.current.has(name))) return;
    for (const name of jobs) running.current.add(name);
    // A copy is needed: the set in the ref is changed in place, and React skips a state value that
    // is the same object.
    setBusy(new Set(running.current));
    // Failures have to come back as an outcome, since the names are freed only after `work`
    // resolves.
    const result = await work();
    for (const name of jobs) running.current.delete(name);
    setBusy(new Set(running.current));
    if (result.outcome === 'queued') showToastQueued();
    // Only moves and pins pass `done`; a saved switch or deletion shows no toast here.
    if (result.outcome === 'saved' && texts.done) showToastDone({ title: texts.done });
    if (result.outcome !== 'failed') return;
    void dialogs.alert(t.menuAlertTitle, explainFailure(result.error, texts.failed));
  }

  const placed = { failed: t.saveFailed, done: t.menuPriorityUpdated };
  const actions: DishActions = {
    open(item) {
      void triggerHaptic('light');
      navigation.navigate('EditItem', { item });
    },
    openRecipe(item) {
      void triggerHaptic('light');
      navigation.navigate('MenuItemRecipe', {
        menuItemId: itemId(item),
        menuItemName: displayMenuItemName(item, language),
        menuItemPrice: shownPrice(item),
      });
    },
    setAvailable(item, isAvailable) {
      void triggerHaptic(isAvailable ? 'medium' : 'light');
      const save = () => setMenuItemAvailable(item, isAvailable);
      void run('switch', [item], save, { failed: t.updateAvailabilityFailed });
    },
    move(item, passed, direction) {
      // The first tap has moved the cards, so the second one would move another dish.
      if (isSecondTap()) return;
      void triggerHaptic('light');
      void run('move', [item, passed], () => moveMenuItem(restaurantId, item, passed, direction), placed);
    },
    pin(item) {
      if (isSecondTap()) return;
      void triggerHaptic('medium');
      void run('move', [item], () => pinMenuItem(restaurantId, item), placed);
    },
    async remove(item) {
      void triggerHaptic('warning');
      const answers = { cancel: t.cancel, destructive: t.delete };
      const question = `${displayMenuItemName(item, language)}\n${t.deleteItemPermanentBody}`;
      // Asked before `run`, so a dish isn't marked as leaving while the question is open, and a no
      // changes nothing.
      if (!(await userConfirms(t.deleteItem, question, answers))) return;
      void triggerHaptic('error');
      await run('delete', [item], () => deleteMenuItem(itemId(item)), {
        failed: t.deleteFailed,
      });
    },
  };
  return { busy, actions };
}
