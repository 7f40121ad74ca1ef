import { asText, type Fields } from '../server/values.ts';
import { HttpError, readJson } from './router.ts';

/**
 * A ceiling for any text field except inline media, checked before the field is split, matched or decoded. It is far
 * above real input (a provider's ID token is the longest), so the routes' own, tighter rules still produce their errors.
 */
export const MAX_FIELD_LENGTH = 16_384;

const wrongType = () => new HttpError(422, 'VALIDATION_FAILED', 'One of the fields has the wrong type.');
const tooLong = () => new HttpError(422, 'VALIDATION_FAILED', 'One of the fields is too long.');

/**
 * The fields of a JSON body; JSON that is not an object has none. `strict` rejects `null` and oversized texts, before anything
 * hashes or decodes them.
 */
export async function readFields(request: Request, { strict = false } = {}): Promise<Fields> {
  const body = await readJson(request);
  if (strict && body === null) throw new HttpError(400, 'BAD_REQUEST', 'The request body is not valid JSON.');
  if (typeof body !== 'object' || body === null) return {};
  if (strict && Object.values(body).some((value) => typeof value === 'string' && value.length > MAX_FIELD_LENGTH))
    throw new HttpError(400, 'INVALID_INPUT', 'One of the fields is too long.');
  return body as Fields;
}

/** `asText`, but throws a 422 above the limit, and for lists and objects, which would otherwise clear the field. */
export function boundedText(value: unknown, limit = MAX_FIELD_LENGTH): string {
  if (typeof value === 'boolean' || (typeof value === 'object' && value !== null)) throw wrongType();
  const text = asText(value);
  if (text.length > limit) throw tooLong();
  return text;
}

/** `JSON.stringify`, but throws a 422 above the limit or when the value is nested deeply enough to overflow the stack. */
export function boundedJson(value: unknown, limit = MAX_FIELD_LENGTH): string {
  try {
    return boundedText(JSON.stringify(value), limit);
  } catch {
    throw tooLong();
  }
}
