import type { FormFile } from './types';

export const formFile: FormFile = {
  // React Native's own FormData takes this record and reads the file when the request is sent.
  appendFile: async (form, field, { uri, type, name }) =>
    form.append(field, { uri, type, name } as unknown as Blob),
};
