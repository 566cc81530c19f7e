/** A refusal that reaches the client as its status, `code` and `message`; the message is shown to staff as it is. */
export class ApiError extends Error {
  constructor(
    readonly status: 400 | 401 | 403 | 404 | 409 | 422 | 500,
    readonly code: string,
    message: string,
    /** Further top-level members of the body, such as `errors`. */
    readonly extra: Record<string, unknown> = {},
  ) {
    super(message);
  }
}

/** Input that can't be used. */
export const invalid = (message: string) => new ApiError(400, 'VALIDATION', message);

export const notFound = (message: string) => new ApiError(404, 'NOT_FOUND', message);

/** The record's state forbids it. */
export const conflict = (message: string) => new ApiError(409, 'STATE_CONFLICT', message);
