/*
 * Backs the app's two storages with maps that the caller hands in, and runs every access through
 * `life`. A call that touches a slow key becomes a named step; other calls, and those for secrets,
 * go through `life.atOnce`.
 */
import type { SecureStore, Storage } from '@/platform/types';
import type { AppLife } from './appLife';

/** The device's storage. Reading and writing the slow keys takes until the test says so, and may fail. */
export function deviceStore(texts: Map<string, string>, slowKeys: RegExp, life: AppLife): Storage {
  // One slow key makes the whole call slow: saving a slow "a" with a fast "b" is the single step
  // "save a b". The pattern must not have the `g` flag, because `test` would then remember its
  // position between keys.
  function work<Result>(verb: string, keys: readonly string[], act: () => Result): Promise<Result> {
    const isSlow = keys.some((key) => slowKeys.test(key));
    return isSlow ? life.wait(`${verb} ${keys.join(' ')}`, act) : life.atOnce(act);
  }
  const remove = (keys: readonly string[]) =>
    work('remove', keys, () => {
      for (const key of keys) texts.delete(key);
    });
  const save = (entries: readonly (readonly [string, string])[]) =>
    work(
      'save',
      entries.map(([key]) => key),
      () => {
        for (const [key, text] of entries) texts.set(key, text);
      },
    );
  return {
    getItem: (key) => work('load', [key], () => texts.get(key) ?? null),
    setItem: (key, text) => save([[key, text]]),
    multiSet: save,
    removeItem: (key) => remove([key]),
    multiRemove: remove,
    getAllKeys: () => life.atOnce(() => [...texts.keys()]),
  };
}

export const deviceSecrets = (secrets: Map<string, string>, life: AppLife): SecureStore => ({
  get: (key) => life.atOnce(() => secrets.get(key) ?? null),
  set: (key, text) => life.atOnce(() => void secrets.set(key, text)),
  remove: (key) => life.atOnce(() => void secrets.delete(key)),
});
