const CONTAINERS = ['moov', 'trak', 'mdia', 'moof', 'traf'];

/** The number of pictures in a fragmented MP4, as browsers record it, or 0 for any other file. */
export function countFrames(file: ArrayBuffer): number {
  const view = new DataView(file);
  const textAt = (offset: number) => String.fromCharCode(...new Uint8Array(file, offset, 4));
  let [track, videoTrack, frames] = [0, 0, 0];
  const readBoxes = (start: number, end: number) => {
    for (let box = start; box + 16 <= end; ) {
      const [size, type] = [view.getUint32(box), textAt(box + 4)];
      if (size < 8 || box + size > end) return;
      if (CONTAINERS.includes(type)) readBoxes(box + 8, box + size);
      // Version 1 has longer dates.
      if (type === 'tkhd') track = view.getUint32(box + (view.getUint8(box + 8) === 1 ? 28 : 20));
      if (type === 'hdlr' && textAt(box + 16) === 'vide') videoTrack = track;
      if (type === 'tfhd') track = view.getUint32(box + 12);
      if (type === 'trun' && track === videoTrack) frames += view.getUint32(box + 12);
      box += size;
    }
  };
  readBoxes(0, file.byteLength);
  return frames;
}
