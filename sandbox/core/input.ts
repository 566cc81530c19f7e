/*
 * Turns raw request input into values of the types a schema asks for, or refuses it with one
 * readable sentence. Conversion comes first and never refuses: what it can't convert stays as it
 * came, so that the schema check after it finds the misfit. The conversion functions call each
 * other down through lists, objects and JSON texts, and the first error of the check is then put
 * into words. The pipeline does this for the query and then the body, before the route's handler
 * runs.
 */
import { Kind, OptionalKind, type TSchema } from '@sinclair/typebox';
import { Value, type ValueError, ValueErrorType } from '@sinclair/typebox/value';
import { invalid } from './errors';

/**
 * The value as the schema wants it: numeric texts become numbers, "true" and "1" flags, texts in JSON lists and objects,
 * and only members that the schema names are kept. Refused with a sentence for the user when it doesn't fit.
 *
 * The usual coercions of JSON validators are avoided on purpose: they would turn a price of null into 0.
 */
export function readInput(schema: TSchema | undefined, value: unknown): unknown {
  if (!schema) return {};
  // A missing body counts as an empty object, so required members are reported by name and a
  // schema with only optional ones passes.
  const converted = convert(schema, value ?? {});
  const error = Value.Errors(schema, converted).First();
  if (error) throw invalid(sentence(error));
  return converted;
}

function convert(schema: TSchema, value: unknown): unknown {
  if (value === undefined || value === null) return value;
  if (schema[Kind] === 'Union') {
    const variants = schema.anyOf as TSchema[];
    // A variant that fits unconverted wins: "12" stays a text where both texts and numbers are
    // allowed. It is still converted, to drop members it doesn't name.
    const fitting = variants.find((variant) => Value.Check(variant, value));
    if (fitting) return convert(fitting, value);
    const converted = variants.map((variant) => convert(variant, value));
    // For number or null, "12" gives 12 and "null" gives null. If no conversion fits, the original
    // value goes on to be refused.
    const [best = value] = converted.filter((one) => Value.Check(schema, one));
    return best;
  }
  if (typeof value === 'string') return convertText(schema, value);
  if (schema.type === 'string') return typeof value === 'number' ? String(value) : value;
  if (schema.type === 'array' && Array.isArray(value)) {
    return schema.items ? value.map((item) => convert(schema.items, item)) : value;
  }
  if (schema.type === 'object' && typeof value === 'object' && !Array.isArray(value)) {
    return convertObject(schema, value as Record<string, unknown>);
  }
  return value;
}

function convertObject(schema: TSchema, value: Record<string, unknown>): unknown {
  // Records keep the schema of their values here. It serves every key that `properties` lacks; the
  // key itself isn't matched against the pattern.
  const [valuesSchema] = Object.values(schema.patternProperties ?? {}) as TSchema[];
  const entries = Object.entries(value).flatMap(([key, member]): [string, unknown][] => {
    const known: TSchema | undefined = Object.hasOwn(schema.properties ?? {}, key)
      ? schema.properties[key]
      : valuesSchema;
    // Clients write null for what they don't have.
    if (member === null && known?.[OptionalKind] && !Value.Check(known, null)) return [];
    if (known) return [[key, convert(known, member)]];
    return schema.additionalProperties ? [[key, member]] : [];
  });
  return Object.fromEntries(entries);
}

function convertText(schema: TSchema, text: string): unknown {
  const trimmed = text.trim();
  switch (schema.type) {
    case 'number':
    case 'integer':
      // Plain decimals only: "12.50" becomes 12.5, while "", "1e3" and "0x10" stay texts and are
      // refused. `Number` alone would turn "" into 0.
      return /^[+-]?(\d+(\.\d*)?|\.\d+)$/.test(trimmed) ? Number(trimmed) : text;
    case 'boolean':
      // With `||` in place of `??`, a converted false would fall back to the text.
      return { true: true, '1': true, false: false, '0': false }[trimmed.toLowerCase()] ?? text;
    case 'null':
      return trimmed === 'null' ? null : text;
    case 'array':
    case 'object':
      return convertJson(schema, trimmed) ?? text;
    default:
      return text;
  }
}

/** A form sends lists and objects as JSON texts. */
function convertJson(schema: TSchema, text: string): unknown {
  if (!/^[[{]/.test(text)) return undefined;
  try {
    return convert(schema, JSON.parse(text));
  } catch {
    // Broken JSON isn't reported as such: the caller keeps the text, which then fails the check as
    // a list or object.
    return undefined;
  }
}

/** "/items/0/orderedQuantity" → "Ordered quantity (line 1)". */
function label({ path, schema }: ValueError): string {
  const parts = path.split('/').slice(1);
  const name = parts.findLast((part) => !/^\d+$/.test(part)) ?? '';
  const line = parts.findLast((part) => /^\d+$/.test(part));
  const words = name
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .replace(/[_-]+/g, ' ')
    .toLowerCase();
  // Clients take these words for a session fault.
  if (!/^[a-z]/.test(words) || /token|auth|401/.test(words)) return 'A value';
  const text = schema.title ?? words.charAt(0).toUpperCase() + words.slice(1);
  return line === undefined ? text : `${text} (line ${Number(line) + 1})`;
}

function sentence(error: ValueError): string {
  const { schema, value, path } = error;
  if (path === '') return 'The request is not complete.';
  // Checked before the kind of error, so a blank text for a number is called missing, not "must be
  // a number".
  const isBlank = typeof value === 'string' && value.trim() === '';
  if (value === undefined || value === null || isBlank) return `${label(error)} is missing.`;
  return `${label(error)} ${complaint(error.type, schema)}.`;
}

/**
 * Gives the end of a sentence that begins with the label, without the full stop. Kinds of error
 * not listed here, such as a pattern that doesn't match, get the general wording.
 */
function complaint(type: ValueErrorType, schema: TSchema): string {
  switch (type) {
    case ValueErrorType.NumberMinimum:
    case ValueErrorType.IntegerMinimum:
      return `must be at least ${schema.minimum}`;
    case ValueErrorType.NumberExclusiveMinimum:
    case ValueErrorType.IntegerExclusiveMinimum:
      return `must be above ${schema.exclusiveMinimum}`;
    case ValueErrorType.NumberMaximum:
    case ValueErrorType.IntegerMaximum:
      return `must be at most ${schema.maximum}`;
    case ValueErrorType.StringMaxLength:
      return `is too long: ${schema.maxLength} characters at most`;
    case ValueErrorType.ArrayMaxItems:
      return `has too many entries: ${schema.maxItems} at most`;
    case ValueErrorType.ArrayMinItems:
      return 'must not be empty';
    case ValueErrorType.Number:
    case ValueErrorType.Integer:
      return type === ValueErrorType.Integer ? 'must be a whole number' : 'must be a number';
    case ValueErrorType.Boolean:
      return 'must be yes or no';
    case ValueErrorType.Array:
      return 'must be a list';
    default:
      return 'is not valid';
  }
}
