/*
 * Carries out the settings rows that act at once instead of opening a screen, and tells the user
 * how it went. Failures of the share request and of opening links end in a dialog here, so callers
 * needn't catch them. `tellUpdate` differs: it is handed a check that already runs, and a
 * rejection of that check passes on to the caller.
 */
import type { UpdateCheckResult } from '@/domain/appUpdate/appUpdateStore';
import { showToastDone } from '@/domain/notifications/toastStore';
import { shareHomeOrderLink } from '@/domain/onlineOrders/homeOrderLink';
import { orderAPI } from '@/domain/orders/api';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { appInfo } from '@/platform/appInfo';
import { dialogs } from '@/platform/dialogs';
import { links } from '@/platform/links';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { membersOf, readText } from '@/utils/serverValues';

/** Shares the link under which guests order from home. */
export async function shareStoreLink(): Promise<void> {
  const tell = (text: string) => dialogs.alert('Online ordering', text);
  try {
    const { data: body } = await orderAPI.getOnlineOrderingDashboard();
    const data = membersOf(membersOf(body).data);
    const link = readText(membersOf(data.store).publicStoreUrl);
    // An answer may arrive without a usable link, for instance before the store is set up, so this
    // case is told apart from the failed request below.
    if (!membersOf(body).success || !link) {
      return await tell('Store link is not ready yet. Open Online Ordering to set up your store.');
    }
    // A falsy result of the share call ends without a toast.
    if (await shareHomeOrderLink(link, readText(membersOf(data.restaurant).name))) {
      showToastDone({
        title: 'Link shared',
        subtitle: 'Customers can order from home via the customer app',
      });
    }
  } catch {
    await tell('Could not load your store link. Try again.');
  }
}

/**
 * The scheme has to go first: the second replacement cuts at the first slash, which would
 * otherwise leave just `https:`.
 */
const websiteName = () => appInfo.website.replace(/^https?:\/\/(www\.)?/, '').replace(/\/.*$/, '');

export async function openLegalPage(url: string): Promise<void> {
  await links
    .open(url)
    .catch(() =>
      dialogs.alert(
        currentTexts().settings,
        `Could not open link. Try again or visit ${websiteName()} in your browser.`,
      ),
    );
}

export async function openSystemSettings(): Promise<void> {
  const t = currentTexts();
  await links
    .openAppSettings()
    .catch(() => dialogs.alert(t.settings, t.systemSettingsAlert, [{ text: t.ok }]));
}

/** Shows the result when the user has asked for an update. `version` is the installed one, in the form that users see. */
export async function tellUpdate(check: Promise<UpdateCheckResult>, version: string): Promise<void> {
  // Read before waiting, so the messages keep the language of the moment when the check was asked
  // for.
  const t = currentTexts();
  void triggerHaptic('light');
  // A status other than the three below ends without a message.
  const result = await check;
  if (result.status === 'available') {
    // A forced update covers all screens, so a toast would only be read when it is out of date.
    if (result.kind === 'force') return;
    showToastDone({
      title: t.updateAvailableTitle,
      subtitle: `Build ${result.localCode} → ${result.remoteCode}. Downloading…`,
    });
  } else if (result.status === 'up_to_date') {
    const installed = formatMsg(t.appUpToDateSub, { version });
    showToastDone({
      title: t.appUpToDateTitle,
      subtitle: `${installed} · latest ${result.remoteCode || '—'}`,
    });
  } else if (result.status === 'unavailable') {
    await dialogs.alert(t.updateCheckFailedTitle, t.updateCheckFailedBody, [{ text: t.ok }]);
  }
}
