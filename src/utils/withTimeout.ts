/** Stops waiting after `timeoutMs` and rejects with `makeError`'s error; the work itself goes on. */
export function withTimeout<T>(work: Promise<T>, timeoutMs: number, makeError: () => Error): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(makeError()), timeoutMs);
    work.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
