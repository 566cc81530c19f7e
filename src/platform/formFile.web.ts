/*
 * Appends a file to a form by reading its blob into a named, typed File.
 */
import { readBlob } from './browserBlobs';
import type { FormFile } from './types';

export const formFile: FormFile = {
  appendFile: async (form, field, { uri, type, name }) =>
    form.append(field, new File([await readBlob(uri)], name, { type })),
};
