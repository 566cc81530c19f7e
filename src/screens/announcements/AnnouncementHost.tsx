/*
 * Fetches the active announcement shortly after mount, keeps it in state and renders it in one of
 * three views. The state outlives a lock or an open invitation, during which nothing is rendered,
 * so the announcement appears once both are over. Closing clears the state, reports how it ended
 * and applies the dismissal's persistence; a press on the main button then also runs the
 * announcement's action.
 */
import { useEffect, useState } from 'react';
import {
  type Announcement,
  applyAnnouncementDismissPersistence,
  fetchActiveAnnouncement,
  shouldShowAnnouncement,
  trackAnnouncementEvent,
} from '@/domain/announcements/announcements';
import { useAppLockStore } from '@/domain/appLock/appLockStore';
import { usePrinterOnboardingStore } from '@/domain/printers/printerOnboardingStore';
import { schedule } from '@/platform/schedule';
import { announcementSessionMarkShown } from '@/server/session/announcementSession';
import { AnnouncementBottomCard } from './AnnouncementBottomCard';
import { AnnouncementFullscreenModal } from './AnnouncementFullscreenModal';
import { AnnouncementTopStrip } from './AnnouncementTopStrip';
import { handleAnnouncementCta } from './announcementCta';

const ASK_AFTER_MS = 500;

/** Asks the server once after each sign-in or start whether there is an announcement, and shows it. */
export function AnnouncementHost() {
  const [announcement, setAnnouncement] = useState<Announcement | null>(null);
  // The lock and the invitation to set up a printer cover the announcement, which would run out unseen: wait for
  // them.
  const isLocked = useAppLockStore(({ locked }) => locked);
  const isInvited = usePrinterOnboardingStore(({ completed }) => !completed);

  useEffect(() => {
    // Clearing the timer can't stop a request that is already under way. This flag drops its
    // answer after unmount.
    let isGone = false;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const ask = async () => {
      const found = await findAnnouncement();
      if (!found || isGone) return;
      setAnnouncement(found);
      report(found, 'impression');
      if (found.showOncePerSession) announcementSessionMarkShown(found.id);
    };
    // Two waits follow each other: first for running interactions, then 500 ms. The cleanup ends
    // both, since it can't know which one is pending; `timer` is still undefined during the first,
    // which `clearTimeout` accepts.
    const idle = schedule.afterInteractions(() => {
      timer = setTimeout(ask, ASK_AFTER_MS);
    });
    return () => {
      isGone = true;
      idle.cancel();
      clearTimeout(timer);
    };
  }, []);

  // This must stay below all hooks. A view that a lock unmounts starts its own timers afresh when
  // it comes back.
  if (!announcement || isLocked || isInvited) return null;
  // `announcement` is the one of this render, so the report and the persistence still have it
  // after the state is null.
  const close = (event: 'dismissed' | 'cta_clicked') => {
    setAnnouncement(null);
    report(announcement, event);
    void applyAnnouncementDismissPersistence(announcement);
  };
  // The choice is between components defined at module level, so a new render keeps the mounted
  // view and its timers.
  const View = viewFor(announcement);
  return (
    <View
      announcement={announcement}
      onDismiss={() => close('dismissed')}
      onCtaPress={() => {
        close('cta_clicked');
        handleAnnouncementCta(announcement.ctaAction?.type, announcement.ctaAction?.value);
      }}
    />
  );
}

/**
 * Any type other than the two named ones, even an unknown one, gets the fullscreen view.
 */
function viewFor({ displayType }: Announcement) {
  if (displayType === 'top_strip') return AnnouncementTopStrip;
  return displayType === 'bottom_card' ? AnnouncementBottomCard : AnnouncementFullscreenModal;
}

async function findAnnouncement(): Promise<Announcement | null> {
  // A failed request counts as no announcement, and then `shouldShowAnnouncement` isn't asked.
  const active = await fetchActiveAnnouncement().catch(() => null);
  return active && (await shouldShowAnnouncement(active)) ? active : null;
}

/** Counts for the statistics. A failure doesn't matter to the user. */
function report(announcement: Announcement, event: Parameters<typeof trackAnnouncementEvent>[1]): void {
  void trackAnnouncementEvent(announcement.id, event).catch(() => undefined);
}
