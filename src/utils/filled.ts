/** The texts of a record, trimmed and without the blank ones. */
export const filled = <Fields extends Record<string, string | null | undefined>>(fields: Fields) =>
  Object.fromEntries(
    Object.entries(fields).flatMap(([name, text]) => (text?.trim() ? [[name, text.trim()]] : [])),
  ) as { [Name in keyof Fields]?: string };
