import { apiClient } from '@/server/http/client';
import { announcementSessionHasShown } from '@/server/session/announcementSession';
import {
  formatDecimal,
  isRecord,
  membersOf,
  readFlag,
  textOf,
  type UnknownRecord,
} from '@/utils/serverValues';
import {
  isAnnouncementInCooldown,
  isAnnouncementPermanentlyDismissed,
  markAnnouncementPermanentlyDismissed,
  setAnnouncementCooldown,
} from './memory';

/** A message from the makers of the app to its users. Everything but the id may be missing. */
export interface Announcement {
  id: string;
  title?: string;
  subtitle?: string;
  imageUrl?: string;
  tagLabel?: string;
  tagColor?: string;
  ctaText?: string;
  ctaAction?: { type?: string; value?: string };
  /** "top_strip" or "bottom_card"; anything else fills the screen. */
  displayType?: string;
  /** Shown once until the next sign-in or start. */
  showOncePerSession?: boolean;
  /** Never shown again on this device once it was answered. */
  showOncePerDevice?: boolean;
  /** How many hours the announcement stays away after the user has answered it. */
  cooldownHours?: number | null;
}

export async function fetchActiveAnnouncement(): Promise<Announcement | null> {
  const { data } = await apiClient.get('/announcements/active');
  const { announcement } = membersOf(data);
  return isRecord(announcement) && textOf(announcement.id) ? readAnnouncement(announcement) : null;
}

/**
 * Announcements are drawn at each start of the app: a field of an unexpected type could crash it every time, and nobody
 * would get in any more.
 */
function readAnnouncement(record: UnknownRecord): Announcement {
  const text = (value: unknown) => (typeof value === 'object' ? '' : textOf(value));
  const { cooldownHours } = record;
  const action = membersOf(record.ctaAction);
  return {
    id: text(record.id),
    title: text(record.title),
    subtitle: text(record.subtitle),
    imageUrl: text(record.imageUrl),
    tagLabel: text(record.tagLabel),
    tagColor: text(record.tagColor),
    ctaText: text(record.ctaText),
    ctaAction: { type: text(action.type), value: text(action.value) },
    displayType: text(record.displayType),
    showOncePerSession: readFlag(record.showOncePerSession),
    showOncePerDevice: readFlag(record.showOncePerDevice),
    cooldownHours: cooldownHours == null ? cooldownHours : formatDecimal(cooldownHours),
  };
}

/** Counts towards the figures of whoever published it. Offline it waits in the queue. */
export async function trackAnnouncementEvent(
  announcementId: string,
  event: 'impression' | 'dismissed' | 'cta_clicked',
): Promise<void> {
  await apiClient.post('/announcements/track', { announcementId, event });
}

export async function shouldShowAnnouncement({
  id,
  showOncePerSession,
  cooldownHours,
}: Announcement): Promise<boolean> {
  if (await isAnnouncementPermanentlyDismissed(id)) return false;
  if (showOncePerSession && announcementSessionHasShown(id)) return false;
  return !(await isAnnouncementInCooldown(id, cooldownHours));
}

/** Remembers on the device that the announcement was answered. */
export async function applyAnnouncementDismissPersistence({
  id,
  showOncePerDevice,
  cooldownHours,
}: Announcement): Promise<void> {
  if (showOncePerDevice) await markAnnouncementPermanentlyDismissed(id);
  await setAnnouncementCooldown(id, cooldownHours);
}
