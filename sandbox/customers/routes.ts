/*
 * Serves the customer records of one restaurant: lookup by phone, dashboard, list, and the changes
 * to a customer, his notes and his tags. Visits and money are not read from the record; the
 * dashboard, the list and the single view first join customers with the restaurant's orders and
 * then shape the reply. Creating and changing both pass through `readMembers`, so the tidying and
 * the check for a taken phone number are the same for both. Tags pass through `withTags` in both
 * places where they are added, which keeps the tag list and its log in step.
 */
import { type Static, Type } from '@sinclair/typebox';
import { phoneDigits } from '../accounts/people';
import { ApiError, invalid } from '../core/errors';
import { type Call, type RouteDefinition, route } from '../core/route';
import { FilledText, OneOf, Paging, pageReply } from '../core/schemas';
import { newId } from '../core/store';
import { isSameText } from '../core/texts';
import { isCalendarDate, isoTime } from '../core/time';
import type { World } from '../core/world';
import { findCustomer } from '../orders/customerLookup';
import { blankCustomer, findCustomerByPhone } from './arise';
import { byLastVisit, customerStats, type Known, segments, withOrders } from './figures';
import type { Customer } from './types';
import { customerRow, customerView } from './view';

const Text = Type.Optional(Type.String({ maxLength: 1000 }));
/**
 * These are the forms that `readCustomerType` compares with, so a new kind must be written in
 * lower case with underscores to be found.
 */
const customerTypes: Customer['customerType'][] = ['regular', 'vip', 'corporate', 'walk_in', 'wholesale'];

/**
 * Shared by the bodies for creating and changing. All are optional, so a change may send just what
 * differs.
 */
const profile = {
  email: Text,
  address: Text,
  birthday: Text,
  anniversary: Text,
  customerType: Text,
  companyName: Text,
  gstNumber: Text,
  allergies: Text,
  dietaryPreferences: Text,
};
const Tags = Type.Array(FilledText, { maxItems: 50 });
const NewCustomer = Type.Object({
  ...profile,
  name: Text,
  phone: FilledText,
  alternatePhone: Text,
  gender: Text,
  staffNote: Text,
  tags: Type.Optional(Tags),
  primarySource: Type.Optional(OneOf('manual', 'dine_in', 'counter', 'online_order', 'qr_order')),
});
const CustomerChange = Type.Object({
  ...profile,
  name: Text,
  phone: Type.Optional(FilledText),
  preferredTable: Text,
});

const customersOf = (world: World, restaurantId: string): Known[] =>
  withOrders(world.customers.all(restaurantId), world.orders.all(restaurantId));

type Named = Pick<Call, 'world' | 'restaurant' | 'params'>;

const customerOf = ({ world, restaurant, params }: Named): Customer =>
  world.customers.get(restaurant._id, params.id);

/**
 * Joins a single customer, though it still goes through all orders of the restaurant. `withOrders`
 * returns one record per customer given, so the first one exists.
 */
function viewOf({ world, restaurant }: Named, customer: Customer) {
  const [known] = withOrders([customer], world.orders.all(restaurant._id));
  return customerView(known!, world.now());
}

/** Staff type this by hand, such as "Walk in". Nothing typed means the usual kind. */
function readCustomerType(typed: string): Customer['customerType'] {
  // A run of spaces, underscores or hyphens becomes one underscore: " Walk - in " gives "walk_in".
  // Blank text falls through to "regular", so sending "" resets the type.
  const wanted =
    typed
      .trim()
      .toLowerCase()
      .replace(/[\s_-]+/g, '_') || 'regular';
  const known = customerTypes.find((one) => one === wanted);
  if (!known) throw invalid('The customer type is one of: Regular, VIP, Corporate, Walk in, Wholesale.');
  return known;
}

/** What was sent, tidied and checked; a phone number belongs to one customer alone. */
function readMembers(
  { world, restaurant }: Pick<Call, 'world' | 'restaurant'>,
  sent: Static<typeof CustomerChange> & { alternatePhone?: string; gender?: string },
  own?: Customer,
): Partial<Customer> {
  // Only what was sent becomes a key, so a patch leaves the other members as they were. Each value
  // is trimmed, which is why callers must pass nothing but texts.
  const members: Partial<Customer> = Object.fromEntries(
    Object.entries(sent).map(([key, value]) => [key, value.trim()]),
  );
  // Replaces the raw text copied above with one of the known types.
  if (sent.customerType !== undefined) members.customerType = readCustomerType(sent.customerType);
  for (const date of [members.birthday, members.anniversary]) {
    // An empty date passes, which lets a change clear a birthday.
    if (date && !isCalendarDate(date)) {
      throw invalid('Please write dates as year, month and day: 1988-03-14.');
    }
  }
  // A change without a phone number skips the checks below; for a new customer the body schema
  // demands one.
  if (sent.phone === undefined) return members;
  const phone = phoneDigits(sent.phone);
  if (phone.length !== 10) throw invalid('A phone number has 10 digits.');
  const known = findCustomerByPhone(world, restaurant._id, phone);
  // `own` is compared by identity, so a customer may send his own number again. When creating
  // there is no `own`, and any holder of the number is a conflict.
  if (known && known !== own) {
    const message = `This number belongs to ${known.name || 'another customer'}.`;
    throw new ApiError(409, 'DUPLICATE', message, { data: { id: known._id } });
  }
  // The bare digits must come last to replace the phone as it was typed.
  return { ...members, phone };
}

const noteOf = ({ world, user }: Pick<Call, 'world' | 'user'>, text: string) => ({
  _id: newId(),
  text: text.trim(),
  createdByName: user.name,
  createdAt: isoTime(world.now()),
});

/** The customer's tags with those that are new, whatever their letter case. */
function withTags(
  { tags, tagLog }: Pick<Customer, 'tags' | 'tagLog'>,
  added: string[],
  createdAt: string,
): Pick<Customer, 'tags' | 'tagLog'> {
  // Each tag is compared with the existing ones and with those before it in the same request. With
  // "VIP" present, adding "vip", "Family" and "family" leaves just "Family".
  const fresh = added
    .map((tag) => tag.trim())
    .filter((tag, index, all) => ![...tags, ...all.slice(0, index)].some((one) => isSameText(one, tag)));
  const entries = fresh.map((tag) => ({ id: newId(), title: `Tag ${tag}`, type: 'tag' as const, createdAt }));
  // Builds new arrays instead of pushing. `blankCustomer` is passed in for new customers, and its
  // lists are shared by all of them.
  return { tags: [...tags, ...fresh], tagLog: [...tagLog, ...entries] };
}

export const customersRoutes: RouteDefinition[] = [
  route({
    method: 'GET',
    path: '/crm/customer-by-phone/:phone',
    right: 'staff',
    handle({ world, restaurant, params }) {
      // Only these two members go out, whatever else the lookup returns, as this route is open to
      // staff.
      const { found, name } = findCustomer(world, restaurant._id, params.phone ?? '');
      return { found, name };
    },
  }),
  route({
    method: 'GET',
    path: '/crm/dashboard',
    right: 'admin',
    handle: ({ world, restaurant }) => customerStats(customersOf(world, restaurant._id), world.now()),
  }),
  route({
    method: 'GET',
    path: '/crm/customers',
    right: 'admin',
    query: Type.Composite([
      Paging,
      Type.Object({
        search: Type.Optional(Type.String()),
        segment: Type.Optional(OneOf(...(Object.keys(segments) as (keyof typeof segments)[]))),
      }),
    ]),
    handle({ world, restaurant, query }) {
      const { search = '', segment } = query;
      // An empty search matches everybody, because every text includes "".
      const text = search.trim().toLowerCase();
      // Segment and search must both hold, while the search needs to match just one of name, phone
      // and email.
      const fitting = customersOf(world, restaurant._id).filter(
        (known) =>
          (!segment || segments[segment](known, world.now())) &&
          [known.customer.name, known.customer.phone, known.customer.email].some((value) =>
            value.toLowerCase().includes(text),
          ),
      );
      // Sorting the whole list before paging keeps the order steady from one page to the next.
      return pageReply(byLastVisit(fitting).map(customerRow), query, 100);
    },
  }),

  route({
    method: 'POST',
    path: '/crm/customer',
    right: 'admin',
    body: NewCustomer,
    handle(call) {
      const { world, restaurant, body } = call;
      // These three are taken out because `readMembers` trims every value it gets, and a list of
      // tags has no `trim`. Each is tidied on its own below.
      const { staffNote = '', tags = [], primarySource = 'manual', ...sent } = body;
      // Later spreads win: the blank customer fills what was not sent. All checks run while this
      // object is built, so a refused phone number or date inserts nothing.
      const customer = world.customers.insert({
        ...blankCustomer,
        ...readMembers(call, sent),
        ...withTags(blankCustomer, tags, isoTime(world.now())),
        restaurantId: restaurant._id,
        primarySource,
        notes: staffNote.trim() ? [noteOf(call, staffNote)] : [],
      });
      return { id: customer._id };
    },
  }),
  route({
    method: 'GET',
    path: '/crm/customer/:id',
    right: 'admin',
    handle: (call) => viewOf(call, customerOf(call)),
  }),
  route({
    method: 'PUT',
    path: '/crm/customer/:id',
    right: 'admin',
    body: CustomerChange,
    handle(call) {
      const customer = customerOf(call);
      // `readMembers` finishes before `patch` starts, so a failed check leaves the record
      // untouched. The view below is made from the same object and relies on `patch` changing it
      // in place.
      call.world.customers.patch(customer, readMembers(call, call.body, customer));
      return viewOf(call, customer);
    },
  }),
  route({
    method: 'DELETE',
    path: '/crm/customer/:id',
    right: 'admin',
    handle: (call) => call.world.customers.remove(customerOf(call)),
  }),

  route({
    method: 'POST',
    path: '/crm/customer/:id/notes',
    right: 'admin',
    body: Type.Object({ text: FilledText }),
    handle(call) {
      const customer = customerOf(call);
      const note = noteOf(call, call.body.text);
      // The new note goes in front, which keeps the list newest first.
      call.world.customers.patch(customer, { notes: [note, ...customer.notes] });
      return note;
    },
  }),
  route({
    method: 'POST',
    path: '/crm/customer/:id/tags',
    right: 'admin',
    body: Type.Object({ tags: Tags }),
    handle(call) {
      const { world, body } = call;
      const customer = customerOf(call);
      world.customers.patch(customer, withTags(customer, body.tags, isoTime(world.now())));
      return { tags: customer.tags };
    },
  }),
  route({
    method: 'DELETE',
    path: '/crm/customer/:id/tags/:tag',
    right: 'admin',
    handle(call) {
      const customer = customerOf(call);
      // Uses the same comparison as adding, so "vip" removes "VIP". A tag he does not have changes
      // nothing and raises no error. `tagLog` is left alone, so the timeline still tells when the
      // tag was given.
      const tags = customer.tags.filter((tag) => !isSameText(tag, call.params.tag ?? ''));
      call.world.customers.patch(customer, { tags });
      return { tags };
    },
  }),
];
