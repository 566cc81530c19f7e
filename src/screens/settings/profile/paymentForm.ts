import type { AuthRestaurant } from '@/server/session/user';
import { coordsToPayload } from '@/utils/coordinates';
import { textOf } from '@/utils/serverValues';
import { positionTexts } from './restaurantForm';

interface PaymentForm {
  upiId: string;
  businessAddress: string;
  latitude: string;
  longitude: string;
  allowOnlinePayment: boolean;
  allowOfflinePayment: boolean;
}

export const paymentFormOf = (record: AuthRestaurant): PaymentForm => ({
  upiId: textOf(record.upiId),
  businessAddress: textOf(record.businessAddress) || textOf(record.address),
  ...positionTexts(record),
  allowOnlinePayment: record.settings?.allowOnlinePayment !== false,
  allowOfflinePayment: record.settings?.allowOfflinePayment !== false,
});

/** The members that the record lacks, so that the form shows the usual value (see `useForm`). */
export const assumedOf = ({ businessAddress, settings }: AuthRestaurant): (keyof PaymentForm)[] => [
  ...(businessAddress ? [] : (['businessAddress'] as const)),
  ...(['allowOnlinePayment', 'allowOfflinePayment'] as const).filter((name) => settings?.[name] == null),
];

/** An empty text is valid too. */
export const upiLooksValid = (text: string): boolean =>
  !text.trim() || /^[\w.-]{2,256}@[a-z][\w.-]{2,64}$/i.test(text.trim());

/** The changes in the server's format. Latitude and longitude are always sent together. */
export function paymentChange(form: PaymentForm, changed: Partial<PaymentForm>): Partial<AuthRestaurant> {
  const { upiId, businessAddress, latitude, longitude, ...settings } = changed;
  const isMoved = latitude !== undefined || longitude !== undefined;
  return {
    ...(upiId !== undefined && { upiId: upiId.trim() }),
    ...(businessAddress !== undefined && { businessAddress: businessAddress.trim() }),
    ...(isMoved && coordsToPayload(form.latitude, form.longitude)),
    ...(Object.keys(settings).length > 0 && { settings }),
  };
}
