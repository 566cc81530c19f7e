/*
 * Checks that a change of stock is booked once or not at all, in line with what the app has told
 * its user, however many requests and replies were lost. run() starts both offices and draws one
 * event per step, then finish() lets everything succeed and compares screens and books. The link
 * between the two halves is the reason of each Intent: it is unique, and is found again both in
 * the movements and in the key of a refused mutation.
 */
import { mainRestaurantId } from '@sandbox/core/seeding';
import { Office } from '../devices/office';
import { RandomRun } from './randomRun';

/** A change of the stock that somebody has asked for once. */
interface Intent {
  reason: string;
  /**
   * Missing until the app has answered, and for good if it never does.
   */
  outcome?: 'saved' | 'queued' | 'failed';
}

/**
 * Two devices change the stock, and so do orders and deliveries elsewhere. Requests and replies get lost, apps are ended,
 * the network is away for hours.
 */
export class StockWeek extends RandomRun {
  /**
   * Drawn once for the whole week. At 0.6, a request that is no load, save or reply succeeds in 40
   * % of the cases, and is lost or broken in 30 % each.
   */
  protected readonly badness = this.pick([0, 0.2, 0.6]);
  private readonly offices = ['A', 'B'].map((name) => new Office(name, this.around));
  private readonly materials = this.bench.world.materials
    .all(mainRestaurantId)
    .slice(0, 3)
    .map(({ _id }) => _id);
  private readonly intents: Intent[] = [];

  async run(steps: number): Promise<void> {
    for (const office of this.offices) {
      office.keepSession('ours');
      await office.startAt();
    }
    for (let step = 0; step < steps; step++) {
      await this.happen();
      await this.around.settle();
    }
    await this.finish();
  }

  private async happen(): Promise<void> {
    const { steps } = this.around;
    const office = this.pick(this.offices);
    const chance = this.random();
    // When no step is waiting, these draws fall through to the next line, so time passes in 65 %
    // of the cases instead of 10 %.
    if (chance < 0.55 && steps.length > 0) return this.endStep();
    if (chance < 0.65) return this.around.advance(this.pick([50, 1_000, 20_000, 3 * 3_600_000]));
    if (chance < 0.72) return office.switchNetwork(!office.isOnline);
    if (chance < 0.75) return office.startAt();
    if (chance < 0.8) return office.readAgain();
    if (chance < 0.88) return this.changeElsewhere();
    this.adjust(office);
  }

  private request() {
    // With 'reduce' listed twice, two of three changes take something away, so the stock can run
    // short.
    return { quantity: this.pick([0.15, 2, 30]), type: this.pick(['add', 'reduce', 'reduce'] as const) };
  }

  private adjust({ app }: Office): void {
    const intent: Intent = { reason: `Count ${this.intents.length + 1}` };
    // Kept before the app is asked, so the next reason gets a new number and the change is checked
    // even if no answer comes.
    this.intents.push(intent);
    const body = { ...this.request(), reason: intent.reason };
    // Not awaited, because the request may end only when a later endStep() picks it.
    void app
      .writeOutcome(app.adjustStock(this.pick(this.materials), body, `key of ${intent.reason}`))
      .then(({ outcome }) => {
        intent.outcome = outcome;
      });
  }

  private async changeElsewhere(): Promise<void> {
    // Carries no reason, so it moves the stock without being counted for an intent.
    await this.bench.as(1).post(`/raw-materials/${this.pick(this.materials)}/adjust-stock`, this.request());
  }

  private async finish(): Promise<void> {
    // From now on everything succeeds.
    this.around.onStep = (step) => void step.go();
    for (const office of this.offices) office.switchNetwork(true);
    await this.around.calm();
    await this.around.advance(10 * 60_000);
    // A day later there is enough of everything. What was refused because there was too little must not be taken now.
    for (const id of this.materials) {
      await this.bench.as(1).post(`/raw-materials/${id}/adjust-stock`, { type: 'add', quantity: 1_000 });
    }
    await this.around.advance(24 * 3_600_000);
    for (const { app } of this.offices) await app.requeueDeadLetterMutations({ isOwnTurn: true });
    for (const office of this.offices) office.switchNetwork(true);
    // Both screens must read the stock anew, or they would be compared with changes made elsewhere
    // that they haven't seen.
    for (const office of this.offices) office.readAgain();
    await this.around.advance(10_000);
    const { movements, materials } = this.bench.world;
    for (const id of this.materials) {
      const { currentStock } = materials.get(mainRestaurantId, id);
      for (const { name, shownMaterial } of this.offices) {
        const shown = shownMaterial(id)?.currentStock;
        if (shown !== currentStock) this.fail(`${name} shows ${shown} of ${id}, the books ${currentStock}`);
      }
    }
    const refused = (await Promise.all(this.offices.map(({ app }) => app.listRefusedMutations()))).flat();
    for (const { reason, outcome } of this.intents) {
      // The key ends with the whole reason, so ' Count 1' doesn't match 'key of Count 11'.
      const isRefused = refused.some(({ dedupeKey }) => dedupeKey.endsWith(` ${reason}`));
      // Saved, or queued and not refused, means booked once. Failed, or queued and refused, means
      // not booked. Without an answer both 0 and 1 are right, but 2 is wrong in every case.
      const expected =
        outcome === 'saved' || (outcome === 'queued' && !isRefused) ? [1] : outcome ? [0] : [0, 1];
      const times = movements.all(mainRestaurantId).filter((movement) => movement.reason === reason).length;
      if (!expected.includes(times))
        this.fail(`${reason} is ${outcome}, refused: ${isRefused}, and ${times} times in the books`);
    }
    for (const office of this.offices) office.end();
  }
}
