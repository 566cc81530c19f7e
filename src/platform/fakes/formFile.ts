import { sandbox } from '../sandbox';
import type { FormFile } from '../types';

/** The form gets the file's name in place of its bytes. */
export const formFile: FormFile = {
  async appendFile(form, field, file) {
    sandbox.record('formFile.appendFile', field, file);
    form.append(field, file.name);
  },
};
