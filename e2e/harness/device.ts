import type { Page } from 'playwright-core';

export interface DeviceCall {
  /** "module.operation" */
  name: string;
  args: unknown[];
}

interface Remote {
  calls: DeviceCall[];
  set(name: string, value: unknown): void;
  fail(name: string, error: string | null, times?: number): void;
}

// Functions given to `evaluate` run in the page, where these names exist.
declare const __device: Remote;

/** Everything of the phone that a browser lacks: what the app asked of it, and what it answers. */
export class Device {
  constructor(
    private readonly page: () => Page,
    private readonly answers: Record<string, unknown>,
  ) {}

  /** Sets the answers for an app that is about to start. */
  async prepare(page: Page): Promise<void> {
    await page.addInitScript(
      (answers) => Object.assign(globalThis, { __devicePresets: answers }),
      this.answers,
    );
  }

  /** What was asked since the app started, oldest first. */
  async calls(name?: string): Promise<DeviceCall[]> {
    const calls = await this.page().evaluate(() => __device.calls);
    return calls.filter((call) => !name || call.name === name);
  }

  /** The answer of `name` from now on, also after a restart. */
  async set(name: string, value: unknown): Promise<void> {
    this.answers[name] = value;
    await this.page().evaluate(([key, answer]) => __device.set(key, answer), [name, value] as const);
  }

  /** Makes `name` fail, always or so many times; `null` ends that. */
  async fail(name: string, error: string | null, times?: number): Promise<void> {
    await this.page().evaluate(([key, text, count]) => __device.fail(key, text, count), [
      name,
      error,
      times,
    ] as const);
  }
}
