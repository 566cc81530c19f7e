/*
 * Lets an owner manage the kitchen accounts of his restaurant. Creating and changing an account
 * both go through `changed`, which checks the input and builds the full record before anything is
 * written. The other routes find their account with `memberOf` and then end sessions, send a
 * notification or report on devices and work. Hashing a password is the step that waits, so it
 * comes before the checks whose result must still hold at the write.
 */
import { type Static, Type } from '@sinclair/typebox';
import { hashPassword } from '../accounts/passwords';
import { phoneDigits, refuseTaken } from '../accounts/people';
import { type KitchenStation, kitchenStations, type User } from '../accounts/types';
import { invalid, notFound } from '../core/errors';
import { type Call, type RouteDefinition, route } from '../core/route';
import { FilledText, OneOf } from '../core/schemas';
import { hourMs, localDate } from '../core/time';
import { isOnline } from '../devices/online';
import { notify } from '../notifications/notify';
import { beginBoards } from '../orders/kitchen';
import { countWaitingTickets, devicesOf, memberView } from './members';
import { workToday } from './work';

/**
 * Only offered for choice: the body schema below accepts other filled texts as permissions too.
 */
const permissions = [
  'crew.view.orders',
  'crew.print.kot',
  'crew.reprint.kot',
  'crew.update.status',
  'crew.manage.printer',
];

const Text = Type.String({ maxLength: 200 });
/**
 * For a change, where a missing member means "leave it". The password may be empty here, unlike in
 * `NewMember`, and then counts as not sent.
 */
const Member = Type.Partial(
  Type.Object({
    name: FilledText,
    mobile: Text,
    email: Text,
    password: Type.String(),
    employeeId: Text,
    role: OneOf('crew_member', 'kitchen_supervisor', 'packing_staff', 'beverage_staff', 'dessert_staff'),
    kitchenIds: Type.Array(FilledText, { maxItems: 50 }),
    assignedKitchenName: Text,
    permissions: Type.Array(FilledText, { maxItems: 50 }),
    settings: Type.Record(Type.String(), Type.Boolean()),
    status: OneOf('active', 'inactive'),
  }),
);
const NewMember = Type.Composite([Member, Type.Object({ name: FilledText, password: FilledText })]);

/**
 * Owners and others without a crew profile are answered as not found, so these routes can't
 * change, sign out or delete them.
 */
function memberOf({ world, restaurant, params }: Pick<Call, 'world' | 'restaurant' | 'params'>): User {
  const user = world.users.get(restaurant._id, params.id);
  if (!user.crew) throw notFound('Account not found.');
  return user;
}

/** The station where the account cooks. Somebody who works in the kitchen and elsewhere cooks in the kitchen. */
function stationOf(kitchenIds: string[]): KitchenStation {
  // Unknown names become undefined: [" Bar", "tandoor"] gives ["bar", undefined], and the account
  // cooks at the bar.
  const stations = kitchenIds.map((id) => kitchenStations.find((one) => one === id.trim().toLowerCase()));
  // Without a known station, and with an empty list, it is the kitchen, so an account has a
  // station in every case.
  return stations.includes('kitchen') ? 'kitchen' : (stations.find(Boolean) ?? 'kitchen');
}

/**
 * A user without what the store adds, so that a blank account can pass through `changed` before it
 * is inserted.
 */
type Account = Omit<User, '_id' | 'createdAt' | 'updatedAt'>;

/** The account after a change; what wasn't sent stays as it is. */
function changed(
  { world }: Pick<Call, 'world'>,
  user: Account,
  sent: Omit<Static<typeof Member>, 'password'>,
  passwordHash: string,
  own?: User,
): Account {
  // Not sent keeps the number, while an empty text clears it.
  const phone = sent.mobile === undefined ? user.phone : phoneDigits(sent.mobile);
  const email = sent.email === undefined ? user.email : sent.email.trim();
  // Looks at the text as sent, not at its digits: "abc" is refused instead of being taken for a
  // wish to clear the number.
  if (sent.mobile?.trim() && phone.length !== 10) throw invalid('A mobile number has 10 digits.');
  if (email && !/^[^\s@]+@[^\s@]+$/.test(email)) throw invalid('The e-mail address is not valid.');
  // Checked on the result, so a mobile number can be cleared only while an e-mail address remains.
  if (!phone && !email) throw invalid('Mobile number or e-mail is required.');
  // `own` is the account being changed; without it, sending its own number back would count as
  // taken. Callers must not wait between this check and their write, or two requests could both
  // pass.
  refuseTaken(world, { phone, email }, own);

  // Copies, so that the stored account isn't touched before the patch. Settings are merged by key:
  // { a: true } with { b: false } sent keeps both. The list of stations, in contrast, is replaced
  // as a whole.
  const crew = { ...user.crew!, settings: { ...user.crew!.settings, ...sent.settings } };
  if (sent.role) crew.role = sent.role;
  if (sent.employeeId !== undefined) crew.employeeId = sent.employeeId.trim();
  if (sent.kitchenIds) crew.kitchenIds = sent.kitchenIds;
  // The station is worked out again from the list on each change, so the two can't drift apart.
  return {
    ...user,
    name: sent.name?.trim() ?? user.name,
    phone,
    email,
    kitchenStation: stationOf(crew.kitchenIds),
    assignedKitchenName: sent.assignedKitchenName ?? user.assignedKitchenName,
    permissions: sent.permissions ?? user.permissions,
    isActive: sent.status ? sent.status === 'active' : user.isActive,
    passwordHash,
    crew,
  };
}

export const crewRoutes: RouteDefinition[] = [
  route({ method: 'GET', path: '/crew/permissions', right: 'owner', handle: () => permissions }),
  route({
    method: 'GET',
    path: '/crew',
    right: 'owner',
    query: Type.Object({
      search: Type.Optional(Type.String()),
      status: Type.Optional(OneOf('active', 'inactive')),
      deviceStatus: Type.Optional(OneOf('online', 'offline')),
    }),
    // Filters the finished views, not the users, because the device status exists only there. An
    // empty search is contained in every text and so excludes nobody.
    handle({ world, restaurant, query }) {
      const text = (query.search ?? '').trim().toLowerCase();
      return world.users
        .all(restaurant._id)
        .filter((user) => user.crew)
        .map((user) => memberView(world, user))
        .filter(
          (member) =>
            (!query.status || member.isActive === (query.status === 'active')) &&
            (!query.deviceStatus || member.deviceStatus === query.deviceStatus) &&
            [member.name, member.mobile, member.assignedKitchenName, ...member.kitchenIds].some((value) =>
              value.toLowerCase().includes(text),
            ),
        )
        .sort((a, b) => a.name.localeCompare(b.name));
    },
  }),
  route({
    method: 'GET',
    path: '/crew/:id',
    right: 'owner',
    handle: (call) => memberView(call.world, memberOf(call)),
  }),
  route({
    method: 'POST',
    path: '/crew',
    right: 'owner',
    body: NewMember,
    async handle(call) {
      const { world, restaurant, body } = call;
      // Hashed first: from `changed` to the insert nothing waits, so of two equal requests one is
      // refused as taken.
      const passwordHash = await hashPassword(body.password);
      // Defaults for what the owner didn't send. The empty phone and e-mail make `changed` insist
      // on one of them.
      const blank: Account = {
        restaurantId: restaurant._id,
        name: '',
        email: '',
        phone: '',
        role: 'crew',
        staffRole: 'COOK',
        kitchenStation: 'kitchen',
        assignedKitchenName: '',
        permissions: [],
        profilePicture: '',
        passwordHash: '',
        isActive: true,
        registration: 'approved',
        crew: { role: 'crew_member', employeeId: '', kitchenIds: ['kitchen'], settings: {} },
      };
      const user = world.users.insert(changed(call, blank, body, passwordHash));
      // Only for a restaurant that never had a cook. Hiring again after the last cook was deleted
      // leaves the boards as they are.
      if (!restaurant.hasHadCook) beginBoards(world, restaurant);
      return memberView(world, user);
    },
  }),
  route({
    method: 'PATCH',
    path: '/crew/:id',
    right: 'owner',
    body: Member,
    async handle(call) {
      const { world, body } = call;
      const user = memberOf(call);
      const passwordHash = body.password ? await hashPassword(body.password) : undefined;
      world.users.patch(user, changed(call, user, body, passwordHash ?? user.passwordHash, user));
      // Read after the patch, so it is the new state that counts. Sessions begun with the old
      // password while the new one was being hashed end too. A change of name or stations lets the
      // account stay signed in.
      if (!user.isActive || body.password) world.sessions.endAll(user._id);
      return memberView(world, user);
    },
  }),
  route({
    method: 'DELETE',
    path: '/crew/:id',
    right: 'owner',
    handle(call) {
      const user = memberOf(call);
      call.world.sessions.endAll(user._id);
      call.world.users.remove(user);
    },
  }),

  route({
    method: 'GET',
    path: '/crew/:id/device',
    right: 'owner',
    handle(call) {
      const { world } = call;
      const user = memberOf(call);
      // Counted for the account's station, not per device, so each of its devices shows the same
      // number.
      const pendingPrintCount = countWaitingTickets(world, user);
      return devicesOf(world, user).map((device) => ({
        _id: device._id,
        deviceName: device.deviceName ?? '',
        deviceId: device.deviceId,
        appVersion: device.appVersion ?? '',
        battery: device.battery ?? null,
        lastSeen: device.lastSeenAt,
        printerName: device.printerName ?? '',
        pendingPrintCount,
        online: isOnline(world, device),
      }));
    },
  }),
  route({
    method: 'GET',
    path: '/crew/:id/performance',
    right: 'owner',
    handle(call) {
      const { world } = call;
      const user = memberOf(call);
      const { accepted, prepared } = workToday(world, user);
      const today = localDate(world.now());
      // A device keeps its time from the day it was last seen, so one not seen today is left out
      // instead of adding an earlier day's hours.
      const onlineMs = devicesOf(world, user)
        .filter((device) => localDate(device.lastSeenAt) === today)
        .reduce((sum, device) => sum + (device.onlineTodayMs ?? 0), 0);
      // Hours are rounded to one decimal: 50 minutes are 0.833 hours and become 0.8.
      return {
        ordersAcceptedToday: accepted,
        ordersPreparedToday: prepared,
        onlineHoursToday: Math.round((onlineMs / hourMs) * 10) / 10,
        pendingPrintCount: countWaitingTickets(world, user),
      };
    },
  }),

  route({
    method: 'POST',
    path: '/crew/:id/reset-password',
    right: 'owner',
    body: Type.Object({ password: FilledText }),
    async handle(call) {
      // Looked up before hashing, so an account that isn't found costs no hash and changes
      // nothing.
      const user = memberOf(call);
      call.world.users.patch(user, { passwordHash: await hashPassword(call.body.password) });
      call.world.sessions.endAll(user._id);
    },
  }),
  route({
    method: 'POST',
    path: '/crew/:id/force-logout',
    right: 'owner',
    // Password and active state stay as they are, so the account can sign in again at once.
    handle: (call) => call.world.sessions.endAll(memberOf(call)._id),
  }),
  route({
    method: 'POST',
    path: '/crew/:id/send-test-notification',
    right: 'owner',
    handle(call) {
      const { _id: userId, restaurantId } = memberOf(call);
      const sender = { name: call.user.name };
      const texts = { title: 'Test notification', message: 'Notifications reach this device.' };
      notify(call.world, { restaurantId, userId, sender, ...texts });
    },
  }),
  route({
    method: 'POST',
    path: '/crew/:id/test-print',
    right: 'owner',
    // Nothing is printed here. The log of requests shows that it was asked for.
    handle: (call) => void memberOf(call),
  }),
];
