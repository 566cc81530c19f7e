import type { Bench } from '@sandbox/testing/bench';
import type { InternalAxiosRequestConfig } from 'axios';
import type { BillPrintParams, KotPrintParams } from '@/domain/printers/types';
import { Clock } from './clock';
import type { Device } from './device';

/**
 * "lost": the network, the storage or the printer fails. "broken", for requests only: the server answers 503 without
 * having done anything.
 */
export type Fate = 'well' | 'lost' | 'broken';

/** Something that a device waits for. */
export interface Step {
  /** "POST /orders", "reply to POST /orders", "save" or "load" with the key, "connect", "print KOT", "reply to print KOT". */
  name: string;
  device: Device;
  go(how?: Fate): Promise<void>;
}

/** What came out of a printer. */
export type Paper<Content> = Content & {
  device: Device;
  atMs: number;
  /** The device never learned that it came out: the printer reported a failure, or the app ended meanwhile. */
  isHidden: boolean;
};

/** What is around the devices of a test: the server, the time, printers, and everything that is under way. */
export class Surroundings extends Clock {
  /** What waits until a test says how it goes on. */
  readonly steps: Step[] = [];
  readonly tickets: Paper<KotPrintParams>[] = [];
  readonly bills: Paper<BillPrintParams>[] = [];
  /** Hears of every request that reaches the server, once it is done. */
  onServed: (request: InternalAxiosRequestConfig, device: Device) => void = () => undefined;
  /** Hears of every step that begins. Where things take their course by themselves, it lets the step go on. */
  onStep: (step: Step) => void = () => undefined;
  /** What an ended app had asked for, and what happens all the same: before anything else does. */
  private readonly strays: (() => unknown)[] = [];

  constructor(
    readonly bench: Bench,
    readonly random: () => number,
  ) {
    super();
    // Jest's own stand-in would remember each of a million calls.
    Date.now = () => this.nowMs;
    bench.world.setClock(this.nowMs);
  }

  begin(device: Device, name: string, go: (how: Fate) => unknown): Step {
    const step: Step = {
      name,
      device,
      go: async (how = 'well') => {
        if (this.drop(step)) await go(how);
      },
    };
    this.steps.push(step);
    this.onStep(step);
    return step;
  }

  /** Whether it was still to come. */
  drop(step: Step): boolean {
    const place = this.steps.indexOf(step);
    if (place >= 0) this.steps.splice(place, 1);
    return place >= 0;
  }

  /** Nobody waits for it any more, and it happens or not. */
  abandon(work: () => unknown): void {
    if (this.random() < 0.5) this.strays.push(work);
  }

  override async settle(): Promise<void> {
    await super.settle();
    for (let stray = this.strays.shift(); stray; stray = this.strays.shift()) {
      await stray();
      await super.settle();
    }
  }

  /** Everything under way goes well, and what follows from it. */
  async calm(): Promise<void> {
    for (;;) {
      await this.settle();
      const step = this.steps[0];
      if (!step) return;
      await step.go();
    }
  }

  /** Lets everything else go well until the device waits for a step that begins like this. */
  async until(device: Device, name: string): Promise<Step> {
    for (;;) {
      await this.settle();
      const wanted = this.steps.find((step) => step.device === device && step.name.startsWith(name));
      if (wanted) return wanted;
      const next = this.steps[0];
      if (!next) throw new Error(`Device ${device.name} never comes to "${name}"`);
      await next.go();
    }
  }
}
