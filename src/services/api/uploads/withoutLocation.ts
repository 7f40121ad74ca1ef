/** The metadata of a video is near its start or its end. Pictures are searched whole, because some contain a second picture or a video. */
const EDGE_BYTES = 1024 * 1024;

/** A position in XMP, in ISO 6709 and in a 3GPP box, and the start of EXIF data. Bounded, so that no file takes long to search. */
const POSITIONS =
  /GPS\w{0,4}L\w{2,9}tude\W{1,9}(\d[\d.,/ ]*)|(?:[+-]\d+\.\d+){2}(?:[+-][\d.]+)?(?:CRS\w+)?\/|loci\0{4}..[^\0]*\0.{13}|(II\*\0..\0\0|MM\0\*\0\0)/gis;

const GPS_DIRECTORY = 0x8825;
/** The highest of the entries that every GPS directory has: its version, the latitude and the longitude. */
const GPS_LONGITUDE = 4;
const FRACTION = 5;
/** The bytes before the first directory. */
const HEADER_LENGTH = 8;
/** More than any camera writes. Bytes that only look like a directory usually have thousands. */
const MAX_ENTRIES = 200;

/** Removes the entries of the GPS directory and its fractions, which are degrees, minutes and seconds. */
function clearExif(exif: Uint8Array<ArrayBuffer>): void {
  const view = new DataView(exif.buffer, exif.byteOffset);
  const isLittleEndian = exif[0] === 0x49;
  const short = (at: number) => view.getUint16(at, isLittleEndian);
  const long = (at: number) => view.getUint32(at, isLittleEndian);
  const entriesAt = (at: number) => Array.from({ length: short(at) > MAX_ENTRIES ? 0 : short(at) }, (_, index) => at + 2 + 12 * index);

  const pointer = entriesAt(long(4)).find((entry) => short(entry) === GPS_DIRECTORY);
  if (!pointer) return;
  const start = long(pointer + 8);
  const entries = entriesAt(start);
  // A faulty pointer can lead to the directory that has the rotation.
  if (!entries.some((entry) => short(entry) <= GPS_LONGITUDE)) return;
  for (const entry of entries) {
    const values = long(entry + 8);
    // At most degrees, minutes and seconds: a faulty count or place would cost the rotation or the picture.
    if (short(entry + 2) === FRACTION && values >= HEADER_LENGTH) exif.fill(0, values, values + 8 * Math.min(3, long(entry + 4)));
  }
  exif.fill(0, start, start + 2 + 12 * entries.length);
}

const PNG_SIGNATURE = 0x89504e47;
/** The chunk type "IDAT". */
const PNG_PIXELS = 0x49444154;

function crc32(bytes: Uint8Array): number {
  let crc = -1;
  for (const byte of bytes) {
    crc ^= byte;
    for (let bit = 0; bit < 8; bit += 1) crc = (crc >>> 1) ^ (crc & 1 && 0xedb88320);
  }
  return ~crc;
}

/** Browsers ignore a PNG's metadata, such as its rotation, if the checksum is wrong. */
function updateChecksums(png: DataView<ArrayBuffer>): void {
  for (let start = 8; start + 12 <= png.byteLength; ) {
    const end = start + 8 + png.getUint32(start);
    const isMetadata = png.getUint32(start + 4) !== PNG_PIXELS && end + 4 <= png.byteLength;
    if (isMetadata) png.setInt32(end, crc32(new Uint8Array(png.buffer, start + 4, end - start - 4)));
    start = end + 4;
  }
}

async function clear(media: Blob, start: number, end: number): Promise<Blob> {
  const bytes = new Uint8Array(await media.slice(start, end).arrayBuffer());
  const matches = [...new TextDecoder('latin1').decode(bytes).matchAll(POSITIONS)];
  if (matches.length === 0) return media;
  for (const { 0: all, 1: xmp, 2: exif, index } of matches) {
    const matchEnd = index + all.length;
    try {
      if (exif) clearExif(bytes.subarray(index));
      else bytes.fill(0x20, matchEnd - (xmp ?? all).length, matchEnd);
    } catch {}
  }
  const view = new DataView(bytes.buffer);
  if (view.getUint32(0) === PNG_SIGNATURE) updateChecksums(view);
  return new Blob([media.slice(0, start), bytes, media.slice(end)], { type: media.type });
}

/**
 * Phones store the location in photos and videos, and anyone can download a post's media. Returns a copy without the location that is
 * otherwise the same, or the file itself if it has none. Never rejects.
 */
export async function withoutLocation(media: Blob): Promise<Blob> {
  const { size, type } = media;
  try {
    if (type.startsWith('image/')) return await clear(media, 0, size);
    const start = await clear(media, 0, EDGE_BYTES);
    return await clear(start, Math.max(EDGE_BYTES, size - EDGE_BYTES), size);
  } catch {
    return media;
  }
}
