import { type PosSettings, usePosSettingsStore } from '@/domain/settings/posSettingsStore';

type Store = ReturnType<typeof usePosSettingsStore.getState>;
type Settable<Value> = {
  [Name in keyof PosSettings]: PosSettings[Name] extends Value
    ? `set${Capitalize<Name>}` extends keyof Store
      ? Name
      : never
    : never;
}[keyof PosSettings];

/** The settings of this device that are on or off, and those that are a number. */
export type SwitchName = Settable<boolean>;
export type NumberName = Settable<number>;

const setterOf = <Name extends string>(name: Name) =>
  `set${name.charAt(0).toUpperCase()}${name.slice(1)}` as `set${Capitalize<Name>}`;

/** A setting of this device with its setter. */
export const useSwitch = (name: SwitchName) =>
  [
    usePosSettingsStore((settings) => settings[name]),
    usePosSettingsStore((settings) => settings[setterOf(name)]),
  ] as const;

export const useNumber = (name: NumberName) =>
  [
    usePosSettingsStore((settings) => settings[name]),
    usePosSettingsStore((settings) => settings[setterOf(name)]),
  ] as const;
