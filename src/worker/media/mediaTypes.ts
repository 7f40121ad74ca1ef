import { typeOfName } from '../../shared/mediaTypes.ts';

// Parameters may list codecs but cannot contain a slash: given a list of types, browsers use the last one.
const MEDIA_TYPE = /^(?:image|video|audio)\/(?!svg)[\w.+-]+ *(?:;[ -.0-~]*)?$/i;

/**
 * The Content-Type to store for an upload. Media are served from the app's own origin, so a declared HTML or script type
 * is never kept. Nor is SVG: two kilobytes of it can hold millions of shapes and freeze the page of everyone who sees the post.
 */
export function storedMediaType(declared: string, name: string): string {
  return MEDIA_TYPE.test(declared) ? declared : (typeOfName(name) ?? 'application/octet-stream');
}
