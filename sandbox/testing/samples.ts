import { Kind, type TSchema } from '@sinclair/typebox';
import { Value } from '@sinclair/typebox/value';

/** Texts of the forms that schemas ask for. */
const texts = ['DELETE', 'guest@example.test', '9000000399', '12:30', 'A1', '2026-03-05', 'Some text'];

/**
 * A value that fits a schema, with every member it knows. Each text is `text` where that fits: tests put ids there, to see
 * what a route does with them.
 */
export function sampleOf(schema: TSchema, text: string): unknown {
  if (schema[Kind] === 'Union') return sampleOf(schema.anyOf[0], text);
  if (schema.const !== undefined) return schema.const;
  switch (schema.type) {
    case 'object': {
      const members = Object.entries((schema.properties ?? {}) as Record<string, TSchema>);
      return Object.fromEntries(members.map(([name, member]) => [name, sampleOf(member, text)]));
    }
    case 'array':
      return [sampleOf(schema.items, text)];
    case 'number':
    case 'integer':
      return Math.min(schema.maximum ?? Infinity, Math.max(1, schema.minimum ?? 1));
    case 'boolean':
      return true;
    case 'null':
      return null;
    case 'string': {
      const fitting = [text, ...texts].find((one) => Value.Check(schema, one));
      if (fitting === undefined) throw new Error(`Add a text that fits ${JSON.stringify(schema)}`);
      return fitting;
    }
    default:
      return text;
  }
}
