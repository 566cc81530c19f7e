import { readFileSync } from 'node:fs';
import path from 'node:path';
import vm from 'node:vm';
import type { Sandbox } from '@sandbox/index';
import { getConfig } from 'expo/config';
import { root } from '../../scripts/run';
import { printerSettings } from '../../scripts/samplePrinters';
import { knownDevice } from '../harness/app';
import { Clock } from './clock';
import { RunningApp } from './runningApp';

export interface DeviceCall {
  /** Such as "ExpoSpeech.speak". */
  name: string;
  args: unknown[];
}

/** A phone with the app, two printers and the sandbox as its server. It keeps what the app stores. */
export class Phone {
  readonly clock = new Clock();
  readonly storage = new Map(
    Object.entries({ ...knownDevice, ...printerSettings({ billing: 9100, kitchen: 9101 }) }),
  );
  readonly secureStore = new Map<string, string>();
  /** What was asked of the device, oldest first. */
  readonly calls: DeviceCall[] = [];
  /** What the app has asked for that no phone has, and errors that it didn't catch. */
  readonly faults = new Set<string>();
  /** What the app has written to the phone's log. */
  readonly log: string[] = [];
  /** The app's configuration, as the build packs it. */
  readonly config: string;
  /** Where the printers really listen, by the ports that they are known by. */
  readonly printerPorts: Map<number, number>;
  /** Folder of the fonts, pictures and sounds that the app brings along. */
  readonly assets: string;
  private readonly code: vm.Script;
  private app: RunningApp | null = null;

  constructor(
    bundle: string,
    { url, printers }: Sandbox,
    build: { hasPush?: boolean; crashKey?: string } = {},
  ) {
    this.code = new vm.Script(readFileSync(bundle, 'utf8'), { filename: 'app.js' });
    this.assets = path.resolve(bundle, '../../../../../assets');
    this.printerPorts = new Map(printers.all.map(({ port, address }) => [port, address.port]));
    const { extra, ...config } = getConfig(root, { isPublicConfig: true }).exp;
    const settings = { ...extra?.settings, apiUrl: url, crashKey: build.crashKey ?? '' };
    const push = build.hasPush ? { project: 'tavolex', app: 'phone', sender: '1' } : extra?.push;
    this.config = JSON.stringify({ ...config, extra: { settings, push } });
  }

  /** Ends the app, if it runs, and starts its script anew: without a screen, as the system does for a push message. */
  start(): RunningApp {
    this.end();
    this.app = new RunningApp(this);
    this.app.run(this.code);
    return this.app;
  }

  /** Ends the app at once, as the system does when it needs the memory. */
  end(): void {
    this.app?.end();
    this.app = null;
  }

  callsOf(name: string): DeviceCall[] {
    return this.calls.filter((call) => call.name === name);
  }
}
