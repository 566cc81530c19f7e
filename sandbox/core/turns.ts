/** Runs pieces of work with the same name one after another, in the order in which they were asked for. */
export class Turns {
  private readonly last = new Map<string, Promise<unknown>>();

  async run<T>(name: string | undefined, work: () => Promise<T>): Promise<T> {
    if (name === undefined) return work();
    const before = this.last.get(name);
    const mine = (before ?? Promise.resolve()).then(work, work);
    this.last.set(name, mine);
    try {
      return await mine;
    } finally {
      if (this.last.get(name) === mine) this.last.delete(name);
    }
  }
}
