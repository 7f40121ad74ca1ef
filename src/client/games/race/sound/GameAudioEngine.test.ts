// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { launch, openSession, togglePause } from '../play/session.ts';
import { GameAudioEngine, gameAudio } from './GameAudioEngine.ts';

/** Records the sources that were started, and the last value that each parameter was sent towards. */
function fakeContext() {
  const started: string[] = [];
  const param = () => {
    const self = { value: 0, target: 0 };
    const to = (value: number) => Object.assign(self, { target: value });
    return Object.assign(self, { setValueAtTime: to, setTargetAtTime: to, exponentialRampToValueAtTime: to, linearRampToValueAtTime: to });
  };
  class Context {
    state = 'running';
    currentTime = 0;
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
        connect: <Target>(target: Target) => target,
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

test('the radio plays one bar per 16 steps, and stops when it is off, muted or stopped', () => {
  const audio = new GameAudioEngine();
  expect(soundsIn(1000)).toBe(0);
  audio.init();
  // 4 kicks, 4 log drums, 8 shakers and 2 chords of 4 notes.
  expect(soundsIn(135 * 16)).toBe(24);
  audio.init();
  expect(soundsIn(135 * 16)).toBe(24);

  expect(audio.cycleRadioStation()).toBe('fuji_express');
  expect(soundsIn(115 * 16)).toBe(15);
  expect(audio.cycleRadioStation()).toBe('ojuelegba_drill');
  expect(soundsIn(105 * 16)).toBe(12);
  expect([audio.cycleRadioStation(), audio.getRadioStationName()]).toEqual(['off', 'Radio Muted']);
  expect(soundsIn(2000)).toBe(0);

  expect(audio.cycleRadioStation()).toBe('street_beat');
  audio.setMuted(true);
  audio.playLagosHorn();
  expect(soundsIn(2000)).toBe(0);
  audio.setMuted(false);
  expect(soundsIn(135 * 16)).toBe(24);
  audio.stopAll();
  audio.init();
  expect(soundsIn(2000)).toBe(0);
});

test.each([
  [1, 1, false, [370, 56, 0.31, 1900, 0]],
  [0, 0, true, [52, 32, 0.09, 300, 0]],
  [0.15, 0, true, [expect.any(Number), expect.any(Number), expect.any(Number), expect.any(Number), 0]],
  [1, 0, true, [340, 56, 0.23, 1400, 0.24]],
])('the engine at %d of its top speed, throttle %d, drifting %s', (ratio, throttle, isDrifting, expected) => {
  const audio = new GameAudioEngine();
  audio.init();
  audio.updateEngine(ratio, throttle, isDrifting);
  const { turbineOsc, hoverHumOsc, turbineGain, turbineFilter, driftGain } = audio;
  const params = [turbineOsc?.frequency, hoverHumOsc?.frequency, turbineGain?.gain, turbineFilter?.frequency, driftGain?.gain];
  const targets = params.map((param) => (param as unknown as { target: number }).target);
  expect(targets.map((value) => Number(value.toFixed(4)))).toEqual(expected);
});

test('a pause silences the engine, and the radio plays on', () => {
  gameAudio.init();
  const session = openSession();
  launch(session);
  gameAudio.updateEngine(1, 1, false);
  togglePause(session);
  expect(gameAudio.turbineGain?.gain).toMatchObject({ target: 0 });
  expect(soundsIn(135 * 16)).toBe(24);
  gameAudio.stopAll();
});

test('without audio support, everything is silent and the stations still change', () => {
  vi.stubGlobal('AudioContext', undefined);
  const audio = new GameAudioEngine();
  audio.init();
  audio.playCoinDing();
  audio.updateEngine(1, 1, true);
  audio.stopAll();
  expect(audio.cycleRadioStation()).toBe('fuji_express');
  expect(vi.getTimerCount()).toBe(0);
});
