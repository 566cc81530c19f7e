import type { World } from './world';

/**
 * Some servers send exact decimals as {"$numberDecimal": "12.50"}. With the switch for it every number inside `value`
 * leaves in that form; `only` names the members that do.
 */
export function asDecimals<T>(world: World, value: T, only?: string[]): T {
  if (!world.options.decimalObjects) return value;
  const text = JSON.stringify(value, (key, member) =>
    typeof member === 'number' && (!only || only.includes(key)) ? { $numberDecimal: String(member) } : member,
  );
  return JSON.parse(text);
}
