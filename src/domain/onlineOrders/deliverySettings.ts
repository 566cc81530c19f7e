import { useQuery } from '@tanstack/react-query';
import { orderAPI } from '@/domain/orders/api';
import { coordsToPayload, formatCoord } from '@/utils/coordinates';
import { isRecord, textOf, type UnknownRecord, unwrapData } from '@/utils/serverValues';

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
  const days = isRecord(source) ? source : {};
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

export function readDeliverySettings(record: UnknownRecord): DeliveryForm {
  const online = isRecord(record.onlineOrdering) ? record.onlineOrdering : {};
  const switches = Object.entries(SWITCHES).map(([name, isOn]) => [
    name,
    isOn ? online[name] !== false : online[name] === true,
  ]);
  const amounts = Object.entries(AMOUNTS).map(([name, amount]) => [name, textOf(online[name] ?? amount)]);
  const pincodes = online.serviceablePincodes;
  return {
    ...Object.fromEntries([...switches, ...amounts]),
    address: textOf(record.businessAddress || record.address),
    city: textOf(record.city),
    area: textOf(record.area),
    pincode: textOf(record.pincode),
    latitude: readCoordinate(record.latitude),
    longitude: readCoordinate(record.longitude),
    serviceablePincodes: Array.isArray(pincodes) ? pincodes.join(', ') : '',
    businessHours: readHours(online.businessHours),
  };
}

/** An empty field stands for the usual amount. */
export const isAmountText = (text: string): boolean => /^(\d+\.?\d*|\.\d+)?$/.test(text.trim());

/** The first amount that can't be sent; undefined when all can. */
export const wrongAmountOf = (form: DeliveryForm): DeliveryAmount | undefined =>
  (Object.keys(AMOUNTS) as DeliveryAmount[]).find((name) => !isAmountText(form[name]));

export const isPositionText = ({ latitude, longitude }: DeliveryForm): boolean =>
  coordsToPayload(latitude, longitude) !== null;

/** Guests who want their food brought must be found near the restaurant. */
export const lacksPosition = (form: DeliveryForm): boolean =>
  form.acceptOnlineOrders && form.enableDelivery && !(form.latitude.trim() && form.longitude.trim());

export function deliverySettingsBody(form: DeliveryForm): UnknownRecord {
  const { address, city, area, pincode, latitude, longitude, serviceablePincodes, businessHours } = form;
  const switches = Object.keys(SWITCHES).map((name) => [name, form[name as DeliverySwitch]]);
  const amounts = Object.entries(AMOUNTS).map(([name, usual]) => [
    name,
    Number(form[name as DeliveryAmount]) || usual,
  ]);
  return {
    address,
    businessAddress: address,
    city,
    area,
    pincode,
    latitude: latitude.trim() || undefined,
    longitude: longitude.trim() || undefined,
    onlineOrdering: { ...Object.fromEntries([...switches, ...amounts]), serviceablePincodes, businessHours },
  };
}

async function fetchDeliverySettings(): Promise<DeliveryForm> {
  const record = unwrapData((await orderAPI.getDeliverySettings()).data);
  if (!isRecord(record)) throw new Error('No settings');
  return readDeliverySettings(record);
}

/** For a form, which begins with what the server has now and isn't changed under the fingers. */
export const useDeliverySettings = () =>
  useQuery({
    queryKey: ['online-ordering', 'delivery'],
    queryFn: fetchDeliverySettings,
    gcTime: 0,
    staleTime: Number.POSITIVE_INFINITY,
  });
