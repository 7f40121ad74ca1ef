// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { launch, openSession, togglePause } from '../play/session.ts';
import { GameAudioEngine, gameAudio } from './GameAudioEngine.ts';

/** Records the sources that were started, and the last value that each parameter was sent towards. */
function fakeContext() {
  const started: string[] = [];
  // Scheduling a value records it as `target` at once and ignores the times, so a test can read
  // where a parameter is heading without rendering sound.
  const param = () => {
    const self = { value: 0, target: 0 };
    const to = (value: number) => Object.assign(self, { target: value });
    return Object.assign(self, { setValueAtTime: to, setTargetAtTime: to, exponentialRampToValueAtTime: to, linearRampToValueAtTime: to });
  };
  class Context {
    state = 'running';
    currentTime = 0;
    /**
     * Keeps the noise buffers small: one second is 100 samples.
     */
    sampleRate = 100;
    destination = {};
    resume = vi.fn(async () => {});
    #node(kind: string) {
      const node = {
        context: this,
        type: '',
        frequency: param(),
        gain: param(),
        Q: param(),
        // Returns the target, as the real method does, so chained `connect` calls work.
        connect: <Target>(target: Target) => target,
        // An oscillator is recorded by the type that the engine has given it by then, such as
        // "sawtooth", and a noise source by its kind.
        start: () => started.push(node.type || kind),
        stop: () => {},
      };
      return node;
    }
    createOscillator = () => this.#node('oscillator');
    createGain = () => this.#node('gain');
    createBiquadFilter = () => this.#node('filter');
    createBufferSource = () => this.#node('noise');
    createBuffer = (_: number, length: number) => ({ getChannelData: () => new Float32Array(length) });
  }
  return { Context, started };
}

let started: string[];

beforeEach(() => {
  vi.useFakeTimers();
  const fake = fakeContext();
  started = fake.started;
  // `init` looks the context up when it is called, so the global must be replaced before that.
  vi.stubGlobal('AudioContext', fake.Context);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** How many sources start within the milliseconds. */
function soundsIn(milliseconds: number): number {
  const before = started.length;
  vi.advanceTimersByTime(milliseconds);
  return started.length - before;
}

/**
 * Sixteen steps of 135 ms, so 2,160 ms. The engine also counts 16 steps to a bar.
 */
const BAR_MS = 135 * 16;

test('the radio plays, each station its own pattern, until it is off, muted or stopped', () => {
  const audio = new GameAudioEngine();
  expect(soundsIn(BAR_MS)).toBe(0);
  audio.init();
  const bar = soundsIn(BAR_MS);
  expect(bar).toBeGreaterThan(0);
  // A second call does not start a second radio.
  audio.init();
  expect(soundsIn(BAR_MS)).toBe(bar);

  for (const station of ['fuji_express', 'ojuelegba_drill']) {
    expect(audio.cycleRadioStation()).toBe(station);
    expect(soundsIn(BAR_MS)).toBeGreaterThan(0);
  }
  expect([audio.cycleRadioStation(), audio.getRadioStationName()]).toEqual(['off', 'Radio Muted']);
  expect(soundsIn(BAR_MS)).toBe(0);

  // After "off" the order wraps around to the first station.
  expect(audio.cycleRadioStation()).toBe('street_beat');
  audio.setMuted(true);
  audio.playLagosHorn();
  expect(soundsIn(BAR_MS)).toBe(0);
  audio.setMuted(false);
  // Sixteen ticks in a row visit each step once, wherever the bar resumes, so the count is the
  // same as at first.
  expect(soundsIn(BAR_MS)).toBe(bar);
  audio.stopAll();
  // With a context in place, `init` at most wakes it; it does not restart the radio.
  audio.init();
  expect(soundsIn(BAR_MS)).toBe(0);
});

test('the engine gets higher and louder with speed and throttle, and drifting hisses at speed', () => {
  const audio = new GameAudioEngine();
  audio.init();
  const heard = (...driving: Parameters<typeof audio.updateEngine>) => {
    audio.updateEngine(...driving);
    const target = (param?: AudioParam) => (param as unknown as { target: number }).target;
    return { pitch: target(audio.turbineOsc?.frequency), level: target(audio.turbineGain?.gain), hiss: target(audio.driftGain?.gain) };
  };
  // By the engine's formulas the pitch goes from 52 to 340 to 370, and the level from 0.09 to 0.23
  // to 0.31.
  const [idle, coasting, pushing] = [heard(0, 0, false), heard(1, 0, false), heard(1, 1, false)];
  for (const property of ['pitch', 'level'] as const) {
    expect(coasting[property]).toBeGreaterThan(idle[property]);
    expect(pushing[property]).toBeGreaterThan(coasting[property]);
  }
  // Drifting at a standstill stays silent, as the hiss needs a speed ratio above 0.15.
  expect([pushing.hiss, heard(0, 0, true).hiss]).toEqual([0, 0]);
  expect(heard(1, 0, true).hiss).toBeGreaterThan(0);
});

test('a pause silences the engine, and the radio plays on', () => {
  // The session's functions act on the shared engine, so this test uses it instead of one of its
  // own.
  gameAudio.init();
  const session = openSession();
  launch(session);
  gameAudio.updateEngine(1, 1, false);
  togglePause(session);
  expect(gameAudio.turbineGain?.gain).toMatchObject({ target: 0 });
  expect(soundsIn(BAR_MS)).toBeGreaterThan(0);
  // The shared engine outlives the test, so its radio must not be left running.
  gameAudio.stopAll();
});

test('without audio support, everything is silent and the stations still change', () => {
  vi.stubGlobal('AudioContext', undefined);
  const audio = new GameAudioEngine();
  audio.init();
  audio.playCoinDing();
  audio.updateEngine(1, 1, true);
  audio.stopAll();
  // Choosing a station needs no context; only playing it does, so no timer is left either.
  expect(audio.cycleRadioStation()).toBe('fuji_express');
  expect(vi.getTimerCount()).toBe(0);
});
