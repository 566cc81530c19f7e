interface PersistedStore {
  persist?: {
    hasHydrated(): boolean;
    onFinishHydration(listener: () => void): () => void;
  };
}

/** Resolves when the stores have read what the device keeps for them. */
export async function whenLoaded(stores: readonly PersistedStore[]): Promise<void> {
  await Promise.all(
    stores.map(
      ({ persist }) =>
        new Promise<void>((resolve) => {
          if (!persist || persist.hasHydrated()) return resolve();
          const stop = persist.onFinishHydration(() => {
            stop();
            resolve();
          });
        }),
    ),
  );
}
