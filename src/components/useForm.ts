import { useState } from 'react';

/** The names of the members that hold such a value. */
type Holding<Form, Value> = { [Name in keyof Form]-?: Form[Name] extends Value ? Name : never }[keyof Form];

/** Whether both are the same to the server. */
const isEqual = (one: unknown, other: unknown) =>
  Object.is(one, other) || JSON.stringify(one) === JSON.stringify(other);

/**
 * What is typed and chosen in a form. It begins with `start` and isn't changed from outside: a record that comes anew
 * leaves it as it is. `assumed` names the members that the record lacks, so that the form shows the usual value: typing just
 * this value is a change, leaving it is none.
 */
export function useForm<Form extends object>(
  start: Form | (() => Form),
  assumed: readonly (keyof Form)[] = [],
) {
  const [{ known, typed, unset }, setState] = useState(() => ({
    known: typeof start === 'function' ? start() : start,
    typed: {} as Partial<Form>,
    unset: assumed,
  }));
  const form = { ...known, ...typed };
  const change = (part: Partial<Form>) =>
    setState((before) => ({ ...before, typed: { ...before.typed, ...part } }));

  const changed = Object.fromEntries(
    (Object.keys(form) as (keyof Form)[])
      .filter((name) => name in typed && (unset.includes(name) || !isEqual(typed[name], known[name])))
      .map((name) => [name, typed[name]]),
  ) as Partial<Form>;

  return {
    form,
    change,
    /** What differs from the start. Only this is sent: all else a colleague may have changed meanwhile. */
    changed,
    /** For a `TextField`. */
    field: <Name extends Holding<Form, string>>(name: Name) => ({
      value: form[name] as string,
      onChangeText: (text: string) => change({ [name]: text } as unknown as Partial<Form>),
    }),
    /** For a `SwitchRow`. */
    toggle: <Name extends Holding<Form, boolean>>(name: Name) => ({
      value: form[name] as boolean,
      onValueChange: (isOn: boolean) => change({ [name]: isOn } as unknown as Partial<Form>),
    }),
    /** For `ChipRow`, `ChipSet` and `Segments`. */
    choice: <Name extends keyof Form>(name: Name) => ({
      value: form[name],
      onChange: (value: Form[Name]) => change({ [name]: value } as unknown as Partial<Form>),
    }),
    /** After a save that leaves the form open: `saved` is its new start. What was typed since the save began stays. */
    restart: (saved: Form, nowAssumed: readonly (keyof Form)[] = []) =>
      setState(({ typed: newest }) => {
        const names = Object.keys(newest) as (keyof Form)[];
        const since = names.filter((name) => !isEqual(newest[name], form[name]));
        const kept = Object.fromEntries(since.map((name) => [name, newest[name]])) as Partial<Form>;
        return { known: saved, typed: kept, unset: nowAssumed };
      }),
  };
}
