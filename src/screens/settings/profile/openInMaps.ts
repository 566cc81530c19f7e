/*
 * Turns two typed coordinates into a map search and reports an unusable position or a failed
 * opening through the caller's own alerts.
 */
import { dialogs } from '@/platform/dialogs';
import { links } from '@/platform/links';
import { coordsToPayload, googleMapsSearchUrl } from '@/utils/coordinates';

type Alert = readonly [title: string, text: string];

/** Opens the typed position in the maps app, or else in the browser. */
export async function openInMaps(
  { latitude, longitude }: { latitude: string; longitude: string },
  { missing, failed }: { missing: Alert; failed: Alert },
): Promise<void> {
  const place = coordsToPayload(latitude, longitude);
  // Two empty texts give a payload too, so its latitude is checked as well.
  if (!place?.latitude) return dialogs.alert(...missing);
  await links
    .open(googleMapsSearchUrl(Number(place.latitude), Number(place.longitude)))
    .catch(() => dialogs.alert(...failed));
}
