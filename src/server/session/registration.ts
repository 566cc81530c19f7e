/*
 * Builds the body of a sign-up from the form's input: the same cleaned fields go either into a
 * plain object or, with a logo, into a multipart form.
 */
import { formFile } from '@/platform/formFile';

export interface Registration {
  name: string;
  email: string;
  password: string;
  restaurantName: string;
  phone?: string;
  firebaseIdToken?: string;
  firebasePhoneNumber?: string;
  logo?: { uri: string; mimeType?: string | null; fileName?: string | null };
}

/** The body of a sign-up: JSON, or a multipart form when there is a logo to send. */
export async function registerPayloadToRequestBody({
  logo,
  ...input
}: Registration): Promise<Record<string, string> | FormData> {
  // The password goes out exactly as typed, since spaces may belong to it.
  const fields: Record<string, string> = {
    name: input.name.trim(),
    email: input.email.trim(),
    password: input.password,
    restaurantName: input.restaurantName.trim(),
  };
  for (const name of ['phone', 'firebaseIdToken', 'firebasePhoneNumber'] as const) {
    const value = input[name]?.trim();
    // Blank optional values are left out instead of being sent empty.
    if (value) fields[name] = value;
  }
  const clientApplication = 'tavolex_native';
  if (!logo?.uri) return { ...fields, clientApplication };

  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) form.append(name, value);
  const type = logo.mimeType?.trim() || 'image/jpeg';
  // Serves only a logo without a file name: 'image/webp' gives 'restaurant-logo.webp', and a
  // missing type counts as JPEG.
  const extension = type.includes('png') ? 'png' : type.includes('webp') ? 'webp' : 'jpg';
  const name = logo.fileName?.trim() ? logo.fileName : `restaurant-logo.${extension}`;
  await formFile.appendFile(form, 'restaurantLogo', { uri: logo.uri, type, name });
  form.append('clientApplication', clientApplication);
  return form;
}
