/*
 * Draws twenty bars that move with the microphone's level while a voice note is recorded.
 * `watchLevel` measures the stream once per animation frame and passes the level to
 * `useMicVolume`, whose state re-renders the meter. A changed stream or an unmount stops the loop
 * and closes the audio context.
 */
import { useEffect, useState } from 'react';

const BARS = Array.from({ length: 20 }, (_, index) => index);
const SAMPLES = 256;

/** The input level, from 0.04 to 1. Stays at 0.3 where the browser cannot measure it. */
function useMicVolume(stream: MediaStream | undefined): number {
  const [micVolume, setMicVolume] = useState(0.3);
  useEffect(() => {
    if (stream) return watchLevel(stream, setMicVolume);
  }, [stream]);
  return micVolume;
}

function watchLevel(stream: MediaStream, onLevel: (level: number) => void): () => void {
  let context: AudioContext | undefined;
  let frame = 0;
  try {
    context = new AudioContext();
    const analyser = new AnalyserNode(context, { fftSize: SAMPLES, smoothingTimeConstant: 0.72 });
    context.createMediaStreamSource(stream).connect(analyser);
    context.resume().catch(() => undefined);
    const samples = new Uint8Array(SAMPLES);
    const measure = () => {
      analyser.getByteTimeDomainData(samples);
      // A byte of 128 is silence. If all were 160, each would count as 0.25, and the root mean
      // square of 0.25 times 3.5 gives 0.875.
      const power = samples.reduce((sum, byte) => sum + ((byte - 128) / 128) ** 2, 0) / SAMPLES;
      onLevel(Math.max(0.04, Math.min(1, Math.sqrt(power) * 3.5)));
      frame = requestAnimationFrame(measure);
    };
    measure();
  } catch {
    // Recording works without the meter.
  }
  return () => {
    cancelAnimationFrame(frame);
    context?.close().catch(() => undefined);
  };
}

/** A component of its own, because it renders on every frame. */
export function LevelMeter({ stream, seconds }: { stream: MediaStream | undefined; seconds: number }) {
  // A level of 0.3 gives a base height of 8.4, to which the sine adds up to 8 either way.
  const micVolume = useMicVolume(stream);
  return (
    <div aria-hidden className="flex h-7 flex-1 items-center justify-between">
      {BARS.map((index) => (
        <span
          key={index}
          className="w-1 rounded-full bg-orange"
          style={{ height: Math.max(6, Math.min(26, Math.round(micVolume * 28 + Math.sin(index + 2 * seconds) * 8))) }}
        />
      ))}
    </div>
  );
}
