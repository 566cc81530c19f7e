import { mainRestaurantId } from '@sandbox/core/seeding';
import type { Bench } from '@sandbox/testing/bench';
import type { InternalAxiosRequestConfig } from 'axios';
import type { CrmCustomer } from '@/domain/customers/types';
import type { RawMaterial } from '@/domain/inventory/types';
import type { Device } from '../devices/device';
import { Office } from '../devices/office';
import { RandomRun } from './randomRun';

const HOUR = 3_600_000;
const PEOPLE = [1, 2, 4] as const;

const FIELDS = ['allergies', 'address', 'minThreshold', 'dailyUsage'] as const;
type Field = (typeof FIELDS)[number];

/** A value that somebody has typed. Values are numbers that count up, so the larger one is the newer one. */
interface Typed {
  field: Field;
  value: number;
  office: Office;
  atMs: number;
  outcome?: string;
  arrivedAtMs?: number;
}

/**
 * A week in which three people on two devices type over what the others have typed. Requests and replies get lost, apps are
 * ended, devices change hands, the network is away for hours.
 */
export class ChangeWeek extends RandomRun {
  protected readonly badness = this.pick([0, 0.2, 0.6]);
  private readonly offices = ['A', 'B'].map((name) => new Office(name, this.around));
  private readonly typed: Typed[] = [];
  /** What stood in the books when a device last read them. */
  private readonly looks = new Map<string, { value: number; atMs: number }>();
  private readonly guestId: string;
  private readonly materialId: string;
  private books: Record<Field, number>;

  constructor(bench: Bench, random: () => number) {
    super(bench, random);
    const [guest] = bench.world.customers.all(mainRestaurantId);
    const [material] = bench.world.materials.all(mainRestaurantId);
    this.guestId = guest!._id;
    this.materialId = material!._id;
    bench.world.customers.patch(guest!, { allergies: '', address: '' });
    bench.world.materials.patch(material!, { minThreshold: 0, dailyUsage: 0 });
    this.books = this.readBooks();
    this.around.onServed = (request, device, sentAtMs) => this.check(request, device, sentAtMs);
  }

  private readBooks(): Record<Field, number> {
    const { allergies, address } = this.bench.world.customers.get(mainRestaurantId, this.guestId);
    const { minThreshold, dailyUsage } = this.bench.world.materials.get(mainRestaurantId, this.materialId);
    return {
      allergies: Number(allergies),
      address: Number(address),
      minThreshold,
      dailyUsage: Number(dailyUsage),
    };
  }

  async run(steps: number): Promise<void> {
    for (const [place, office] of this.offices.entries()) {
      office.keepSession(PEOPLE[place]!);
      await office.startAt(this.guestId);
    }
    for (let step = 0; step < steps; step++) {
      await this.happen();
      await this.around.settle();
      if (this.failure) throw this.failure;
    }
    await this.finish();
  }

  private async happen(): Promise<void> {
    const { steps } = this.around;
    const office = this.pick(this.offices);
    const chance = this.random();
    if (chance < 0.5 && steps.length > 0) return this.endStep();
    if (chance < 0.57) {
      const ms = this.pick([50, 1_000, 20_000, 3 * HOUR]);
      this.log.push(`${ms} ms pass`);
      return this.around.advance(ms);
    }
    if (chance < 0.62) return this.setOnline(office, !office.isOnline);
    if (chance < 0.64) {
      this.log.push(`${office.name} is ended and started`);
      return office.startAt(this.guestId);
    }
    if (chance < 0.66) return this.handOver(office, this.pick(PEOPLE));
    if (chance < 0.72) return office.readAgain();
    this.type(office);
  }

  private setOnline(office: Office, isOnline: boolean): void {
    this.log.push(`${office.name} is ${isOnline ? 'online' : 'offline'}`);
    office.switchNetwork(isOnline);
  }

  private async handOver(office: Office, person: number): Promise<void> {
    this.log.push(`${person} signs in on ${office.name}`);
    await office.signIn(person);
    await office.look(this.guestId);
  }

  private type(office: Office): void {
    const { app } = office;
    const isGuest = this.random() < 0.5;
    const shown = isGuest ? office.shownGuest() : office.shownMaterial(this.materialId);
    if (!shown) return;
    const both: Field[] = isGuest ? ['allergies', 'address'] : ['minThreshold', 'dailyUsage'];
    const fields = this.pick([both, [both[0]!], [both[1]!]]);
    const value = this.typed.length + 1;
    const typed = fields.map((field): Typed => ({ field, value, office, atMs: this.around.nowMs }));
    this.typed.push(...typed);
    this.log.push(
      `${office.name} types ${value} as ${fields} over ${fields.map((field) => shown[field as never])}`,
    );
    const body = Object.fromEntries(fields.map((field) => [field, isGuest ? String(value) : value]));
    const saving = isGuest
      ? app.saveCustomer(this.guestId, body, `key ${value}`, shown as CrmCustomer)
      : app.updateMaterial(this.materialId, body, `key ${value}`, shown as RawMaterial);
    void app.writeOutcome<unknown>(saving).then(({ outcome }) => {
      for (const one of typed) one.outcome = outcome;
    });
  }

  /** A newer value must not be replaced by an older one, unless both were on their way at the same time. */
  private check({ method = '' }: InternalAxiosRequestConfig, { name }: Device, sentAtMs: number): void {
    const now = this.readBooks();
    for (const field of FIELDS) {
      const place = `${name} ${field}`;
      const [before, after] = [this.books[field], now[field]];
      if (/get/i.test(method)) this.looks.set(place, { value: before, atMs: this.around.nowMs });
      if (before === after) continue;
      this.log.push(`${field} is ${after}, after ${before}`);
      const typed = this.typed.find((one) => one.field === field && one.value === after)!;
      typed.arrivedAtMs = this.around.nowMs;
      const isLate = typed.atMs < this.around.nowMs - 60_000;
      const look = this.looks.get(place);
      const hasSeen = look?.value === before && look.atMs <= sentAtMs;
      if (after < before && isLate && hasSeen)
        this.failure ??= new Error([`${field}: ${before} becomes ${after} again`, ...this.log].join('\n'));
    }
    this.books = now;
  }

  /** Everybody comes back, and nothing fails any more. */
  private async finish(): Promise<void> {
    this.log.push('the end');
    this.around.onStep = (step) => void step.go();
    for (const office of this.offices) {
      this.setOnline(office, true);
      await this.around.calm();
      for (const person of PEOPLE) {
        await this.handOver(office, person);
        await this.around.advance(10 * 60_000);
      }
    }
    for (const office of this.offices) office.readAgain();
    await this.around.advance(10_000);
    if (this.failure) throw this.failure;
    for (const office of this.offices) {
      const shown = { ...office.shownGuest(), ...office.shownMaterial(this.materialId) };
      for (const field of FIELDS) {
        if (Number(shown[field]) !== this.books[field])
          this.fail(
            `${office.name} shows ${shown[field]} as ${field}, and ${this.books[field]} is in the books`,
          );
      }
    }
    for (const { field, value, office, outcome, arrivedAtMs } of this.typed) {
      const isPromised = outcome === 'saved' || outcome === 'queued';
      // A newer value from the same device counts in its place.
      const isOvertaken = this.typed.some(
        (one) => one.office === office && one.field === field && one.value > value,
      );
      const isGivenBack = office.storage.get('@tavolex/offline_mutations_dead_v1')?.includes(`key ${value}"`);
      if (isPromised && !isOvertaken && arrivedAtMs === undefined && !isGivenBack)
        this.fail(`${value} as ${field} got lost`);
    }
    for (const office of this.offices) office.end();
  }
}
