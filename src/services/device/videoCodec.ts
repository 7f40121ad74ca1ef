/** What every supported browser decodes. Phones also record HEVC ("hvc1"), of which many browsers play only the sound. */
const COMMON_CODECS = ['avc1', 'avc3', 'vp08', 'vp09'];

/** In a video track, the media header "vmhd" comes before the sample description, whose first entry is named after the codec. */
const VIDEO_CODEC = /vmhd.*?stsd.{12}(.{4})/s;

/** Reads the codec from an MP4 or QuickTime file, such as "avc1". Resolves to undefined for any other file. */
export async function readVideoCodec(file: Blob): Promise<string | undefined> {
  for (let start = 0; start + 16 <= file.size; ) {
    const header = new DataView(await file.slice(start, start + 16).arrayBuffer());
    const size = header.getUint32(0);
    // 1 announces a 64-bit size, 0 a box that ends with the file.
    const end = start + (size === 1 ? Number(header.getBigUint64(8)) : size || file.size);
    const isMovie = header.getUint32(4) === 0x6d6f6f76;
    if (isMovie) return VIDEO_CODEC.exec(new TextDecoder('latin1').decode(await file.slice(start, end).arrayBuffer()))?.[1];
    if (end < start + 8) return undefined;
    start = end;
  }
}

/** Files other than MP4, such as WebM, pass, and so does one that can no longer be read, which its upload reports. */
export async function hasCommonCodec(video: Blob): Promise<boolean> {
  const codec = await readVideoCodec(video).catch(() => undefined);
  return codec === undefined || COMMON_CODECS.includes(codec);
}
