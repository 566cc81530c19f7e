interface Note {
  message?: string;
  description?: string;
  data?: Record<string, unknown>;
}

/**
 * The reporting library notes the address of each request by itself, and with it guests' phone numbers and whatever else
 * was searched for. Of an address only the words of the route are reported.
 */
export function withoutRequestValues<T extends Note>(note: T): T {
  const { message, description, data } = note;
  const kept = Object.entries(data ?? {}).filter(([key]) => !/query|fragment/.test(key));
  return {
    ...note,
    ...(message && { message: cleanText(message) }),
    ...(description && { description: cleanText(description) }),
    ...(data && {
      data: Object.fromEntries(
        kept.map(([key, value]) => [key, typeof value === 'string' ? cleanText(value) : value]),
      ),
    }),
  };
}

const cleanText = (text: string) =>
  text.replace(/(https?:\/\/[^/?#\s]+)([^?#\s]*)\S*/g, (_, host, path) => host + path.replace(VALUE, '/*'));

/** Names of routes have small letters and dashes, ids and typed values nearly always something else. */
const VALUE = /\/(?![a-z-]*(\/|$))[^/]*/g;
