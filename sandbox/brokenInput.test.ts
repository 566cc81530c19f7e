/*
 * Sends malformed bodies, content types, path ids and query values to the routes and judges the
 * answers with `isSound`. Unsound answers are gathered in `faults` instead of failing at once, so
 * a failing route shows its whole list when the test expects it to be empty. The body tests put
 * each junk value in each place of a valid sample, drop required members, send raw texts, and
 * finally read the GET routes to see what accepted junk did to them.
 */
import type { RouteDefinition } from './core/route';
import { mainRestaurantId } from './core/seeding';
import { routes } from './routes';
import { type Answer, type Bench, forgetHistory, openBench } from './testing/bench';
import { sampleOf } from './testing/samples';

// Hashing is slow on purpose, and thousands of requests would wait for it.
jest.mock('./accounts/passwords', () => ({
  hashPassword: async (password: string) => `hash of ${password}`,
  isPassword: async (hash: string | undefined, password: string) => hash === `hash of ${password}`,
}));

/** What broken clients, and malicious ones, send where something else is expected. */
const junk: unknown[] = [
  null,
  '',
  '  ',
  'NaN',
  -1,
  0,
  1.5,
  1e308,
  true,
  [],
  [null],
  {},
  { $gt: '' },
  'x'.repeat(5000),
  '\u0000\ud800',
  '../../etc/passwd',
  '9999-99-99',
  '__proto__',
];

/** The ways to every value inside a value. */
function placesIn(value: unknown, way: string[] = []): string[][] {
  // A container is a place of its own besides its members: `{ a: [5] }` gives `[]`, `['a']` and
  // `['a', '0']`. The empty way stands for the whole value.
  if (typeof value !== 'object' || value === null) return [way];
  return [way, ...Object.entries(value).flatMap(([key, member]) => placesIn(member, [...way, key]))];
}

/**
 * Copies each container along the way and leaves `value` as it was, so one sample serves for all
 * substitutions.
 */
function replaced(value: unknown, [key, ...rest]: string[], substitute: unknown): unknown {
  if (key === undefined) return substitute;
  // A list must stay a list in the copy; its indexes arrive as texts such as '0', which work as
  // keys all the same.
  const copy = (Array.isArray(value) ? [...value] : { ...(value as object) }) as Record<string, unknown>;
  copy[key] = replaced(copy[key], rest, substitute);
  return copy;
}

/** Clients take these words in a message for a session that has ended, and sign the person out. */
const sessionWords = /\b401\b|token|unauthori[sz]ed|not authori[sz]ed|session expired/i;

/** Either refused with a sentence for the user, or accepted. A photo that can't be read is refused in a form of its own. */
function isSound({ status, body, text }: Answer): boolean {
  if (status === 200) return text !== '';
  if (status === 500) return body?.message === 'Image processing failed' && Boolean(body.error);
  if (status === 401) return body?.code === 'REFRESH_INVALID';
  // The `s` flag lets a message run over several lines, and a sentence may begin with a quoted
  // name.
  const isSentence = /^[A-Z"].*[.!?]$/s.test(body?.message ?? '') || /^Route not found/.test(body?.message);
  return [400, 403, 404, 409, 422].includes(status) && isSentence && !sessionWords.test(body.message);
}

const titled = (some: RouteDefinition[]) =>
  some.map((route) => [`${route.method} ${route.path}`, route] as const);
const fillPath = (path: string, id: string) => path.replace(/:\w+/g, id);

describe('broken input', () => {
  let bench: Bench;
  const faults: unknown[] = [];
  const check = (sent: unknown, answer: Answer) => {
    // `JSON.stringify` gives undefined for undefined, hence the `?.`; the cut keeps the text of
    // 5000 characters out of the report.
    if (!isSound(answer)) faults.push([JSON.stringify(sent)?.slice(0, 200), answer.status, answer.text]);
  };

  beforeEach(async () => {
    bench = await openBench();
    forgetHistory(bench.world);
    // Emptied in place, because `check` holds on to this one list through all tests.
    faults.length = 0;
  });

  // One id for each collection that has a record of the main restaurant; for an empty one, `[]`
  // adds nothing to the flat list.
  const ownIds = () =>
    Object.values(bench.world.collections()).flatMap(
      (collection) => collection.all(mainRestaurantId)[0]?._id ?? [],
    );

  /** Fills the path with the id of a record that exists: otherwise the body wouldn't be looked at. */
  async function reachablePath({ method, path, body }: RouteDefinition): Promise<string> {
    if (!path.includes(':')) return path;
    const paths = ownIds().map((id) => fillPath(path, id));
    for (const one of paths) {
      // A valid sample is sent, so a 404 means that this id is of another kind of record. The
      // probe is a real request and may change the world.
      const { status } = await bench.as(1).send(method, one, body && (sampleOf(body, 'Some text') as object));
      if (status !== 404) return one;
    }
    // No id was accepted, so the first one is used and the answers may all be 404, which `isSound`
    // lets pass with a sentence.
    return paths[0]!;
  }

  /** Reads everything: what was accepted must not break it for others. */
  async function readEverything(): Promise<void> {
    for (const { method, path } of routes) {
      if (method !== 'GET') continue;
      // The ids are read anew for each route; a path without parameters gets a single round.
      for (const id of path.includes(':') ? ownIds() : ['']) {
        const url = fillPath(path, id);
        check(`afterwards ${url}`, await bench.as(1).get(url));
      }
    }
  }

  test.each(titled(routes.filter(({ body }) => body)))('%s refuses broken bodies', async (_title, route) => {
    const { method, body } = route;
    const path = await reachablePath(route);
    const sample = sampleOf(body!, 'Some text');
    const send = async (sent: unknown) => {
      const answer = await bench.as(1).send(method, path, JSON.stringify(sent));
      check(sent, answer);
      return answer;
    };

    // The bench is not reopened between requests, so junk that was accepted stays in place for
    // those that follow.
    for (const place of placesIn(sample)) {
      for (const value of junk) await send(replaced(sample, place, value));
    }
    // A member set to undefined vanishes in `JSON.stringify`, so the body arrives without it. Here
    // just 400 will do, which is stricter than `isSound`.
    for (const name of (body!.required ?? []) as string[]) {
      const { status } = await send(replaced(sample, [name], undefined));
      expect([name, status]).toEqual([name, 400]);
    }
    for (const text of [
      '{"name":',
      '{"__proto__":{"isAdmin":true}}',
      'null',
      '[[[[]]]]',
      '"text"',
      '\u0000',
    ]) {
      // Sent past the `send` helper, which would turn these texts into valid JSON strings.
      check(text, await bench.as(1).send(method, path, text));
    }
    for (const type of ['multipart/form-data', 'multipart/form-data; boundary=x', 'text/xml', 'nonsense']) {
      check(type, await bench.as(1).send(method, path, '--x\r\nbroken', { 'content-type': type }));
    }
    await readEverything();
    expect(faults).toEqual([]);
  });

  test.each(titled(routes))('%s refuses broken addresses', async (_title, { method, path, query }) => {
    const ids = [
      'local:7',
      'x'.repeat(400),
      '%00',
      '..%2F..%2Fetc',
      '%F0%9F%92%A5',
      '__proto__',
      'constructor',
    ];
    if (path.includes(':')) {
      for (const id of ids) check(id, await bench.as(1).send(method, fillPath(path, id)));
    }
    // The id may belong to another kind of record; a path without parameters stays as it is.
    const url = fillPath(path, ownIds()[0]!);
    for (const name of Object.keys(query?.properties ?? {})) {
      for (const value of junk) {
        const sent = `${url}?${name}=${encodeURIComponent(String(value).toWellFormed())}`;
        check(sent, await bench.as(1).send(method, sent));
      }
      check('twice', await bench.as(1).send(method, `${url}?${name}=1&${name}=2`));
    }
    expect(faults).toEqual([]);
  });
});
