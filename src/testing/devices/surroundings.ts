import type { Bench } from '@sandbox/testing/bench';
import type { InternalAxiosRequestConfig } from 'axios';
import type { BillPrintParams, KotPrintParams } from '@/domain/printers/types';
import { Clock } from './clock';
import type { Device } from './device';

/**
 * "lost": the network, the storage or the printer fails. "broken", for requests only: the server answers 500 without
 * having done anything.
 */
export type Fate = 'well' | 'lost' | 'broken';

/** Something that a device waits for, until the test says how it ends. */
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
  /** The device doesn't know that it was printed: the printer reported a failure, or the app ended meanwhile. */
  isHidden: boolean;
};

/** Everything around the devices of a test: the server, the time, what was printed, and all that they wait for. */
export class Surroundings extends Clock {
  /** All that devices wait for now. */
  readonly steps: Step[] = [];
  readonly tickets: Paper<KotPrintParams>[] = [];
  readonly bills: Paper<BillPrintParams>[] = [];
  /** Called after every request that has reached the server, with the moment at which the app sent it. */
  onServed: (request: InternalAxiosRequestConfig, device: Device, sentAtMs: number) => void = () => undefined;
  /** Called for every step that begins. It may let the step go on at once, so that the test needn't. */
  onStep: (step: Step) => void = () => undefined;
  /** What an app had asked for before it ended, and what still happens: before anything else does. */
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

  /** Removes a step. True if it was still waiting. */
  drop(step: Step): boolean {
    const place = this.steps.indexOf(step);
    if (place >= 0) this.steps.splice(place, 1);
    return place >= 0;
  }

  /** The app no longer waits for it: by chance it happens all the same. */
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

  /** Lets everything succeed that is waiting, and all that follows from it. */
  async calm(): Promise<void> {
    for (;;) {
      await this.settle();
      const step = this.steps[0];
      if (!step) return;
      await step.go();
    }
  }

  /** Lets everything succeed until the device waits for a step whose name begins like this. */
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
