/*
 * Runs `recipeSaver` against a sandbox server while requests fail in different ways. The spies on
 * `apiClient` lead each get, post and delete through `send`, which asks `fateOf` what happens to
 * it. Set-up and the colleague's changes go through `owner.post` and so don't fail by `fateOf`.
 * The results are read from the server's own records, not from replies.
 */
import { fixedRandom, mainRestaurantId, seedId } from '@sandbox/core/seeding';
import { type Bench, type Caller, openBench } from '@sandbox/testing/bench';
import { apiClient } from '@/server/http/client';
import { type IngredientMapping, ingredientMappingAPI } from './api';
import { type RecipeAmount, recipeSaver } from './saveRecipe';

const DISH = seedId('dishes', 8);
const COLLEAGUES = seedId('materials', 9);
const MATERIALS = [1, 2, 3, 4].map((number) => seedId('materials', number));

let bench: Bench;
let owner: Caller;
/** What becomes of the next request. */
let fateOf = (): 'well' | 'lost' | 'reply lost' | 'refused' => 'well';
/**
 * Runs just before a delete reaches the server, so it sees the recipe as it stands at that moment.
 */
let onDelete: (() => void) | undefined;

async function send(
  method: 'GET' | 'POST' | 'DELETE',
  path: string,
  body?: object,
  headers?: Record<string, string>,
) {
  // Asked once per request. 'lost' fails before the server gets it and 'reply lost' after the
  // server has handled it, yet the saver sees the same error and can't tell which it was.
  const fate = fateOf();
  if (fate === 'lost') throw new Error('Network Error');
  if (fate === 'refused') throw Object.assign(new Error(), { response: { status: 500, data: {} } });
  if (method === 'DELETE') onDelete?.();
  const { status, body: data } = await owner.send(method, path, body, headers);
  if (fate === 'reply lost') throw new Error('Network Error');
  if (status !== 200) throw Object.assign(new Error(), { response: { status, data } });
  return { data };
}

beforeAll(async () => {
  bench = await openBench();
  owner = bench.as(1);
  const headersOf = (config?: object) => (config as { headers?: Record<string, string> })?.headers;
  jest.spyOn(apiClient, 'get').mockImplementation((path) => send('GET', path) as never);
  jest
    .spyOn(apiClient, 'post')
    .mockImplementation(
      (path, body, config) => send('POST', path, body as object, headersOf(config)) as never,
    );
  jest
    .spyOn(apiClient, 'delete')
    .mockImplementation((path, config) => send('DELETE', path, undefined, headersOf(config)) as never);
});

/** By the server's books. */
const recipe = () =>
  Object.fromEntries(
    bench.world.mappings
      .all(mainRestaurantId)
      .filter(({ menuItemId }) => menuItemId === DISH)
      .map(({ rawMaterialId, quantity }) => [rawMaterialId, quantity]),
  );

/**
 * Leaves out amounts of 0, since the server shall have no mapping for them.
 */
const asRecipe = (amounts: readonly RecipeAmount[]) =>
  Object.fromEntries(
    amounts.filter(({ quantity }) => quantity > 0).map((one) => [one.rawMaterialId, one.quantity]),
  );

async function startWith(amounts: Record<string, number>): Promise<IngredientMapping[]> {
  bench.world.mappings.replaceAll([]);
  bench.world.repeats.clear();
  for (const [rawMaterialId, quantity] of Object.entries(amounts)) {
    await owner.post('/ingredient-mappings', { menuItemId: DISH, rawMaterialId, quantity });
  }
  return ingredientMappingAPI.getMappingsByMenuItem(DISH);
}

test('whatever fails and is typed anew: no old ingredient goes before all new ones are there, and the last save counts', async () => {
  for (let seed = 1; seed <= 300; seed++) {
    // The same seed gives the same run, and the last check names it, so a failure can be repeated.
    const random = fixedRandom(seed);
    const pick = <T>(items: readonly T[]): T => items[Math.floor(random() * items.length)]!;
    // Each ingredient is in the form about half the time. With only three quantities to pick from,
    // unchanged, changed and removed ingredients all turn up often.
    const typed = (): RecipeAmount[] =>
      MATERIALS.flatMap((rawMaterialId) =>
        random() < 0.5 ? { rawMaterialId, quantity: pick([0, 0.2, 1]) } : [],
      );
    const save = recipeSaver(DISH, await startWith(asRecipe(typed())));
    // Added after the form has read the recipe, so the saver doesn't know of it and must leave it
    // alone.
    await owner.post('/ingredient-mappings', { menuItemId: DISH, rawMaterialId: COLLEAGUES, quantity: 3 });

    let amounts = typed();
    let key = `${seed}`;
    let isSaved = false;
    const isComplete: boolean[] = [];
    // Reads `amounts` when a delete happens, not when the hook is set: after retyping, it compares
    // with what was typed last.
    onDelete = () =>
      isComplete.push(Object.entries(asRecipe(amounts)).every(([id, quantity]) => recipe()[id] === quantity));
    for (let attempt = 1; !isSaved; attempt++) {
      // From the fifth attempt nothing fails, so the loop ends.
      const badness = attempt < 5 ? 0.4 : 0;
      fateOf = () => (random() < badness ? pick(['lost', 'reply lost', 'refused']) : 'well');
      isSaved = await save(amounts, key).then(
        () => true,
        () => false,
      );
      // The next seed's `startWith` reads the recipe through the same client, so its request must
      // not fail.
      fateOf = () => 'well';
      // Half of the failures are tried again with the same amounts and key, the others with new
      // amounts under a new key.
      if (!isSaved && random() < 0.5) {
        amounts = typed();
        key = `${seed} ${attempt}`;
      }
    }
    expect(isComplete).not.toContain(false);
    expect({ seed, recipe: recipe() }).toEqual({ seed, recipe: { ...asRecipe(amounts), [COLLEAGUES]: 3 } });
  }
});

test('what nobody has changed in the form stays as a colleague has set it meanwhile', async () => {
  onDelete = undefined;
  const [paneer = '', curd = '', onion = ''] = MATERIALS;
  const save = recipeSaver(DISH, await startWith({ [paneer]: 0.2, [curd]: 0.1 }));
  // The form still holds the 0.2 it has read, so paneer counts as unchanged and isn't sent: 0.25
  // stays. Curd is no longer in the form and goes.
  await owner.post('/ingredient-mappings', { menuItemId: DISH, rawMaterialId: paneer, quantity: 0.25 });
  await save(
    [
      { rawMaterialId: paneer, quantity: 0.2 },
      { rawMaterialId: onion, quantity: 0.05 },
    ],
    'key',
  );
  expect(recipe()).toEqual({ [paneer]: 0.25, [onion]: 0.05 });
});
