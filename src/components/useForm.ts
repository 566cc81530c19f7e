import { useState } from 'react';
import { inputsOf } from './inputsOf';
import { useTypedChanges } from './typedChanges';

/** Whether the server would get the same value. */
const isEqual = (one: unknown, other: unknown) =>
  Object.is(one, other) || JSON.stringify(one) === JSON.stringify(other);

/**
 * What is typed and chosen in a form. The form begins with `start`; a newer copy of the record doesn't change it.
 * `assumed` names the members that the record lacks and for which the form shows the usual value. If the user types
 * that very value, it counts as a change and is sent; if he leaves it, it isn't.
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
  useTypedChanges(Object.keys(changed).length > 0);

  return {
    form,
    change,
    /** The members that differ from the start. Only these are sent: a colleague may have changed the others meanwhile. */
    changed,
    ...inputsOf(form, change),
    /** For a form that stays open after a save: `saved` is its new start. What was typed during the save stays. */
    restart: (saved: Form, nowAssumed: readonly (keyof Form)[] = []) =>
      setState(({ typed: newest }) => {
        const names = Object.keys(newest) as (keyof Form)[];
        const since = names.filter((name) => !isEqual(newest[name], form[name]));
        const kept = Object.fromEntries(since.map((name) => [name, newest[name]])) as Partial<Form>;
        return { known: saved, typed: kept, unset: nowAssumed };
      }),
  };
}
