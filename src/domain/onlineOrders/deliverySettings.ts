import type { QueryFunctionContext } from '@tanstack/react-query';
import { orderAPI } from '@/domain/orders/api';
import { shortAtFirst } from '@/server/cache/firstTry';
import { useFreshQuery } from '@/server/cache/useFreshQuery';
import { coordsToPayload, formatCoord } from '@/utils/coordinates';
import { isRecord, membersOf, textOf, type UnknownRecord, unwrapData } from '@/utils/serverValues';

/* Where and how the restaurant delivers, as it is edited: amounts and positions stay texts while they are typed. */

const SWITCHES = {
  acceptOnlineOrders: false,
  isOpen: true,
  temporarilyClosed: false,
  busyMode: false,
  cloudKitchen: false,
  enablePickup: true,
  enableDelivery: false,
  enableDineIn: true,
};

const AMOUNTS = {
  deliveryRadiusKm: 5,
  minOrderAmount: 0,
  deliveryCharge: 0,
  freeDeliveryAbove: 0,
  preparationTimeMinutes: 30,
  maxOrdersPerHour: 0,
};

export const WEEKDAYS = [
  'monday',
  'tuesday',
  'wednesday',
  'thursday',
  'friday',
  'saturday',
  'sunday',
] as const;

export type DeliverySwitch = keyof typeof SWITCHES;
export type DeliveryAmount = keyof typeof AMOUNTS;
export type Weekday = (typeof WEEKDAYS)[number];

export interface OpeningHours {
  open: string;
  close: string;
  closed: boolean;
}

export interface DeliveryForm extends Record<DeliverySwitch, boolean>, Record<DeliveryAmount, string> {
  address: string;
  city: string;
  area: string;
  pincode: string;
  latitude: string;
  longitude: string;
  /** With commas between them. */
  serviceablePincodes: string;
  businessHours: Record<Weekday, OpeningHours>;
}

const hours = (open: string, close: string): OpeningHours => ({ open, close, closed: false });
const weekday = hours('09:00', '22:00');

export const defaultHours: Record<Weekday, OpeningHours> = {
  monday: weekday,
  tuesday: weekday,
  wednesday: weekday,
  thursday: weekday,
  friday: weekday,
  saturday: hours('09:00', '23:00'),
  sunday: hours('10:00', '22:00'),
};

function readHours(source: unknown): Record<Weekday, OpeningHours> {
  const days = membersOf(source);
  const read = (day: Weekday): OpeningHours => {
    const sent = days[day];
    if (!isRecord(sent)) return defaultHours[day];
    return {
      open: textOf(sent.open) || '09:00',
      close: textOf(sent.close) || '22:00',
      closed: sent.closed === true,
    };
  };
  return Object.fromEntries(WEEKDAYS.map((day) => [day, read(day)])) as Record<Weekday, OpeningHours>;
}

function readCoordinate(value: unknown): string {
  const text = textOf(value);
  return text && Number.isFinite(Number(text)) ? formatCoord(Number(text)) : '';
}

/** Sent as a text, they come as a list. */
const pincodesOf = (sent: unknown): string =>
  (Array.isArray(sent) ? sent : textOf(sent).split(','))
    .map(textOf)
    .filter((text) => text !== '')
    .join(', ');

export function readDeliverySettings(record: UnknownRecord): DeliveryForm {
  const online = membersOf(record.onlineOrdering);
  const switches = Object.entries(SWITCHES).map(([name, isOn]) => [
    name,
    isOn ? online[name] !== false : online[name] === true,
  ]);
  const amounts = Object.entries(AMOUNTS).map(([name, amount]) => [name, textOf(online[name] ?? amount)]);
  return {
    ...Object.fromEntries([...switches, ...amounts]),
    address: textOf(record.businessAddress || record.address),
    city: textOf(record.city),
    area: textOf(record.area),
    pincode: textOf(record.pincode),
    latitude: readCoordinate(record.latitude),
    longitude: readCoordinate(record.longitude),
    serviceablePincodes: pincodesOf(online.serviceablePincodes),
    businessHours: readHours(online.businessHours),
  };
}

/** An empty field stands for the usual amount. */
export const isAmountText = (text: string): boolean => /^(\d+\.?\d*|\.\d+)?$/.test(text.trim());

export const isPositionText = ({ latitude, longitude }: DeliveryForm): boolean =>
  coordsToPayload(latitude, longitude) !== null;

/** Guests who want their food brought must be found near the restaurant. */
export const lacksPosition = (form: DeliveryForm): boolean =>
  form.acceptOnlineOrders && form.enableDelivery && !(form.latitude.trim() && form.longitude.trim());

/** Whether both times are like "22:00". Those that were `found` are the server's own, and may stay. */
export const areOpeningTimes = (typed: OpeningHours, found: OpeningHours): boolean =>
  (['open', 'close'] as const).every(
    (end) => typed[end] === found[end] || /^([01]?\d|2[0-3]):[0-5]\d$/.test(typed[end]),
  );

/** The members of one that differ from the other. */
function differing<Fields extends object>(form: Fields, found: Fields): Partial<Fields> {
  const names = Object.keys(form) as (keyof Fields)[];
  const touched = names.filter((name) => JSON.stringify(form[name]) !== JSON.stringify(found[name]));
  return Object.fromEntries(touched.map((name) => [name, form[name]])) as Partial<Fields>;
}

/** What was changed in the form since it was `found`, as it is sent. A position goes as a whole. */
export function deliverySettingsBody(form: DeliveryForm, found: DeliveryForm): UnknownRecord {
  const { city, area, pincode, address, latitude, longitude, businessHours, ...online } = differing(
    form,
    found,
  );
  const amounts = Object.entries(AMOUNTS).filter(([name]) => name in online);
  const onlineOrdering = {
    ...online,
    ...Object.fromEntries(
      amounts.map(([name, usual]) => [name, Number(form[name as DeliveryAmount]) || usual]),
    ),
    ...(businessHours && { businessHours: differing(businessHours, found.businessHours) }),
  };
  const isMoved = latitude !== undefined || longitude !== undefined;
  return {
    ...(address !== undefined && { address, businessAddress: address }),
    ...(city !== undefined && { city }),
    ...(area !== undefined && { area }),
    ...(pincode !== undefined && { pincode }),
    ...(isMoved && {
      latitude: form.latitude.trim() || undefined,
      longitude: form.longitude.trim() || undefined,
    }),
    ...(Object.keys(onlineOrdering).length > 0 && { onlineOrdering }),
  };
}

/** What a body sets, as the form has it. */
export function shownDeliverySettings(body: UnknownRecord): UnknownRecord {
  const { businessHours, ...online } = membersOf(body.onlineOrdering);
  const form = membersOf(readDeliverySettings(body));
  const names = Object.keys({ ...body, ...online }).filter((name) => name in form);
  return {
    ...Object.fromEntries(names.map((name) => [name, form[name]])),
    ...(businessHours !== undefined && { businessHours }),
  };
}

async function fetchDeliverySettings(context: QueryFunctionContext): Promise<DeliveryForm> {
  const record = unwrapData((await orderAPI.getDeliverySettings(shortAtFirst(context))).data);
  if (!isRecord(record)) throw new Error('No settings');
  return readDeliverySettings(record);
}

export const DELIVERY_SETTINGS = ['delivery-settings'];

/** For a form, which isn't changed under the fingers. */
export const useDeliverySettings = () =>
  useFreshQuery({
    queryKey: DELIVERY_SETTINGS,
    queryFn: fetchDeliverySettings,
    staleTime: Number.POSITIVE_INFINITY,
  });
