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

/** What the form shows although the record lacks it. */
export const assumedOf = ({ businessAddress, settings }: AuthRestaurant): (keyof PaymentForm)[] => [
  ...(businessAddress ? [] : (['businessAddress'] as const)),
  ...(['allowOnlinePayment', 'allowOfflinePayment'] as const).filter((name) => settings?.[name] == null),
];

/** True for an empty one too. */
export const upiLooksValid = (text: string): boolean =>
  !text.trim() || /^[\w.-]{2,256}@[a-z][\w.-]{2,64}$/i.test(text.trim());

/** `changed` as the server wants it. Latitude and longitude only go together. */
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
