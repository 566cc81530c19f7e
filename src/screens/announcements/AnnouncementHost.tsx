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

/** Asks once, when it is mounted beside the screens of whoever has signed in, whether there is something to announce. */
export function AnnouncementHost() {
  const [announcement, setAnnouncement] = useState<Announcement | null>(null);
  // Below the lock or the invitation to set up a printer it would come and go unseen.
  const isLocked = useAppLockStore(({ locked }) => locked);
  const isInvited = usePrinterOnboardingStore(({ completed }) => !completed);

  useEffect(() => {
    let isGone = false;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const ask = async () => {
      const found = await findAnnouncement();
      if (!found || isGone) return;
      setAnnouncement(found);
      report(found, 'impression');
      if (found.showOncePerSession) announcementSessionMarkShown(found.id);
    };
    const idle = schedule.afterInteractions(() => {
      timer = setTimeout(ask, ASK_AFTER_MS);
    });
    return () => {
      isGone = true;
      idle.cancel();
      clearTimeout(timer);
    };
  }, []);

  if (!announcement || isLocked || isInvited) return null;
  const close = (event: 'dismissed' | 'cta_clicked') => {
    setAnnouncement(null);
    report(announcement, event);
    void applyAnnouncementDismissPersistence(announcement);
  };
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

function viewFor({ displayType }: Announcement) {
  if (displayType === 'top_strip') return AnnouncementTopStrip;
  return displayType === 'bottom_card' ? AnnouncementBottomCard : AnnouncementFullscreenModal;
}

async function findAnnouncement(): Promise<Announcement | null> {
  const active = await fetchActiveAnnouncement().catch(() => null);
  return active && (await shouldShowAnnouncement(active)) ? active : null;
}

/** The user never waits for the count. */
function report(announcement: Announcement, event: Parameters<typeof trackAnnouncementEvent>[1]): void {
  void trackAnnouncementEvent(announcement.id, event).catch(() => undefined);
}
