/*
 * Reads customers, list rows and dashboard figures from the server's records, field by field.
 * `readCustomer` starts from `readCustomerRow`, so a list and a customer's own page agree on the
 * fields they share. Nested lists pass through `recordsIn` first, which drops entries that aren't
 * records.
 */
import { entityId } from '@/utils/ids';
import { formatDecimal, isRecord, listOf, textOf, textsIn, type UnknownRecord } from '@/utils/serverValues';
import type { CrmCustomer, CrmCustomerRow, CrmDashboardStats } from './types';

/* The server's records as plain values. Anything but the ids can be missing in older ones. */

const recordsIn = (list: unknown): UnknownRecord[] => listOf(list).filter(isRecord);

export const readStats = (stats: UnknownRecord): CrmDashboardStats => ({
  totalCustomers: formatDecimal(stats.totalCustomers),
  newCustomers: formatDecimal(stats.newCustomers),
  repeatCustomers: formatDecimal(stats.repeatCustomers),
  revenueFromRepeatCustomers: formatDecimal(stats.revenueFromRepeatCustomers),
  inactive90: formatDecimal(stats.inactive90),
  vipCount: formatDecimal(stats.vipCount),
});

/**
 * Also the base of `readCustomer`: a field added here appears in both, and must be in
 * `CrmCustomerRow`.
 */
export const readCustomerRow = (customer: UnknownRecord): CrmCustomerRow => ({
  id: entityId(customer),
  name: textOf(customer.name),
  phone: textOf(customer.phone),
  customerType: textOf(customer.customerType),
  primarySource: textOf(customer.primarySource),
  totalOrders: formatDecimal(customer.totalOrders),
  totalSpent: formatDecimal(customer.totalSpent),
});

export function readCustomer(customer: UnknownRecord): CrmCustomer {
  // Read first because its totals stand in for missing figures below. A record with `totalSpent`
  // '120.5' and no `lifetimeValue` gets a `lifetimeValue` of 120.5, and `visitCount` falls back to
  // `totalOrders` likewise.
  const row = readCustomerRow(customer);
  // These three are compared with null further down, so that a real 0 is kept: a `visitCount` of 0
  // stays 0 even beside 3 orders. A missing `daysSinceLastVisit` stays null, since 0 would say
  // that he came today.
  const { lifetimeValue, visitCount, daysSinceLastVisit } = customer;
  // Notes, events and orders without an id get their place in the list as one: '0', '1' and so on.
  // Such an id is told apart only within its own list and moves when an entry is put in front.
  // `lastVisitAt` falls back to `lastOrderDate` when its text is empty, not just when it is
  // missing.
  return {
    ...row,
    email: textOf(customer.email),
    address: textOf(customer.address),
    birthday: textOf(customer.birthday),
    anniversary: textOf(customer.anniversary),
    companyName: textOf(customer.companyName),
    gstNumber: textOf(customer.gstNumber),
    allergies: textOf(customer.allergies),
    dietaryPreferences: textOf(customer.dietaryPreferences),
    preferredTable: textOf(customer.preferredTable),
    tags: textsIn(customer.tags),
    lifetimeValue: lifetimeValue == null ? row.totalSpent : formatDecimal(lifetimeValue),
    avgOrderValue: formatDecimal(customer.avgOrderValue),
    highestBill: formatDecimal(customer.highestBill),
    visitCount: visitCount == null ? row.totalOrders : formatDecimal(visitCount),
    lastVisitAt: textOf(customer.lastVisitAt) || textOf(customer.lastOrderDate),
    daysSinceLastVisit: daysSinceLastVisit == null ? null : formatDecimal(daysSinceLastVisit),
    favoriteItems: textsIn(customer.favoriteItems),
    notes: recordsIn(customer.notes).map((note, place) => ({
      _id: entityId(note) || String(place),
      text: textOf(note.text),
      createdByName: textOf(note.createdByName),
      createdAt: textOf(note.createdAt),
    })),
    timeline: recordsIn(customer.timeline).map((event, place) => ({
      id: entityId(event) || String(place),
      title: textOf(event.title),
      createdAt: textOf(event.createdAt),
      type: textOf(event.type),
    })),
    orders: recordsIn(customer.orders).map((order, place) => ({
      id: entityId(order) || String(place),
      orderNumber: textOf(order.orderNumber),
      date: textOf(order.date),
      orderType: textOf(order.orderType),
      tableNumber: textOf(order.tableNumber),
      paymentMethod: textOf(order.paymentMethod),
      amount: formatDecimal(order.amount),
    })),
  };
}
