import { saveRestaurant } from '@/domain/restaurant/profile';
import { formFile } from '@/platform/formFile';
import { isOfflineQueuedError } from '@/server/http/errors';
import { asWrite } from '@/server/http/idempotency';
import { authAPI } from '@/server/session/api';
import { useAuthStore } from '@/server/session/authStore';
import type { AuthRestaurant, AuthUser } from '@/server/session/user';

interface ProfileChange {
  person: { name?: string; email?: string };
  /** Where the new picture lies on the device. */
  photo: string | null;
  restaurant: Partial<AuthRestaurant>;
  logo: string | null;
}

/** Longer than usual, because pictures take time on a slow network. */
const PICTURE_LIMIT_MS = 90_000;

/** A picture can't be sent as JSON, so the request becomes a form. */
async function bodyOf<Members extends object>(
  members: Members,
  field: string,
  picture: string | null,
): Promise<Members | FormData> {
  if (!picture) return members;
  const form = new FormData();
  for (const [name, value] of Object.entries(members)) form.append(name, String(value));
  const [name = `${field}.jpg`] = /[^/]+\.(png|jpe?g)$/i.exec(picture) ?? [];
  const type = /\.png$/i.test(name) ? 'image/png' : 'image/jpeg';
  await formFile.appendFile(form, field, { uri: picture, type, name });
  return form;
}

/** Both records as they were when the form opened. */
interface Found {
  person: AuthUser | null;
  restaurant: AuthRestaurant | undefined;
}

/** Saves the person, then the restaurant, even if the first part has to wait for the network. */
export async function saveProfile(change: ProfileChange, key: string, found: Found): Promise<void> {
  const { person, photo, restaurant, logo } = change;
  const isSet = (members: object, picture: string | null) =>
    picture !== null || Object.keys(members).length > 0;
  const options = (part: keyof Found, picture: string | null) =>
    asWrite(`${key}-${part}`, {
      __seen: found[part] ?? undefined,
      ...(picture && { timeout: PICTURE_LIMIT_MS }),
    });
  let waits: unknown = null;
  const send = (part: Promise<unknown>) =>
    part.catch((error: unknown) => {
      if (!isOfflineQueuedError(error)) throw error;
      waits = error;
    });
  try {
    if (isSet(person, photo)) {
      await send(
        authAPI.updateProfile(await bodyOf(person, 'profilePicture', photo), options('person', photo)),
      );
    }
    if (isSet(restaurant, logo)) {
      await send(saveRestaurant(await bodyOf(restaurant, 'logo', logo), options('restaurant', logo)));
    }
  } catch (error) {
    // The first part may have been saved: show it.
    void useAuthStore.getState().refreshUser();
    throw error;
  }
  const { user, setUser, refreshUser } = useAuthStore.getState();
  if (waits) {
    // Shown already, although it still waits for the network. Otherwise people would type it again.
    if (user) setUser({ ...user, ...person });
    throw waits;
  }
  await refreshUser();
}
