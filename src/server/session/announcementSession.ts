import { forgetAfter } from './lifetimes';

/** Announcements shown since the app started or the last sign-out. */
const shown = new Set<string>();

export function announcementSessionMarkShown(id: string): void {
  shown.add(id);
}

export function announcementSessionHasShown(id: string): boolean {
  return shown.has(id);
}

export function clearAnnouncementSession(): void {
  shown.clear();
}

forgetAfter('session', clearAnnouncementSession);
