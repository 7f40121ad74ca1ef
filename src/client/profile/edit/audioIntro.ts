// An introduction is stored inline in the user's record, which holds 1.9 million characters of media including the avatar.

export const MAX_INTRO_SECONDS = 15;
const MAX_INTRO_BYTES = 700_000;
/** Keeps the longest introduction under `MAX_INTRO_BYTES` as 16-bit mono. */
const SAMPLE_RATE = 22_050;

function toWav(audio: AudioBuffer, length: number): Blob {
  const channels = Array.from({ length: audio.numberOfChannels }, (_, index) => audio.getChannelData(index));
  const samples = Int16Array.from({ length }, (_, at) => {
    const mean = channels.reduce((sum, channel) => sum + (channel[at] ?? 0), 0) / channels.length;
    return Math.max(-1, Math.min(1, mean)) * 0x7fff;
  });
  const long = (...values: number[]) => Uint32Array.from(values);
  const short = (...values: number[]) => Uint16Array.from(values);
  const format = [long(16), short(1, 1), long(SAMPLE_RATE, SAMPLE_RATE * 2), short(2, 16)];
  return new Blob(['RIFF', long(36 + samples.byteLength), 'WAVEfmt ', ...format, 'data', long(samples.byteLength), samples], {
    type: 'audio/wav',
  });
}

/** Measures a sound, and cuts one that is too large to store to its first seconds. Throws if the browser cannot decode it. */
export async function fitIntro(file: Blob): Promise<{ file: Blob; seconds: number; isCut: boolean }> {
  const audio = await new OfflineAudioContext(1, 1, SAMPLE_RATE).decodeAudioData(await file.arrayBuffer());
  const fits = file.size <= MAX_INTRO_BYTES;
  const length = fits ? audio.length : Math.min(audio.length, MAX_INTRO_SECONDS * SAMPLE_RATE);
  return { file: fits ? file : toWav(audio, length), seconds: Math.max(1, Math.round(length / SAMPLE_RATE)), isCut: length < audio.length };
}
