import type { FastifyRequest } from 'fastify';
import { type ApiError, invalid } from './errors';
import { maxPictureBytes, pictureMime } from './pictures';
import type { RouteDefinition, UploadedFile } from './route';

export interface Form {
  body: Record<string, unknown>;
  files: Record<string, UploadedFile>;
}

/** Reads multipart/form-data: texts as they came, files that are pictures. */
export async function readForm(
  request: FastifyRequest,
  multipart: RouteDefinition['multipart'],
): Promise<Form> {
  const { refusePicture } = typeof multipart === 'object' ? multipart : { refusePicture: invalid };
  const texts: [string, unknown][] = [];
  const files: [string, UploadedFile][] = [];
  let refusal: ApiError | undefined;
  try {
    for await (const part of request.parts()) {
      if (part.type === 'field') {
        texts.push([part.fieldname, part.value]);
        continue;
      }
      // Read to its end even when it is refused: the parts behind it wait.
      const bytes = await part.toBuffer();
      const mime = pictureMime(bytes);
      if (part.file.truncated) {
        refusal = refusePicture(`The picture is larger than ${maxPictureBytes / 1024 ** 2} MB.`);
      } else if (!mime) {
        refusal = refusePicture('Please choose a JPEG, PNG or WebP picture.');
      } else {
        files.push([part.fieldname, { bytes, mime }]);
      }
    }
  } catch {
    // The parser throws plain errors for everything it can't make sense of.
    throw invalid('The form could not be read.');
  }
  if (refusal) throw refusal;
  return { body: Object.fromEntries(texts), files: Object.fromEntries(files) };
}
