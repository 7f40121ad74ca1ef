import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createRecorder, type RecorderOptions, type Recording } from './recorder.ts';

class FakeRecorder {
  static isTypeSupported = (type: string) => type === 'audio/mp4';
  static last: FakeRecorder;
  state = 'inactive';
  mimeType: string;
  settings: MediaRecorderOptions;
  ondataavailable?: (event: { data: Blob }) => void;
  onstop?: () => void;
  constructor(_stream: unknown, settings: MediaRecorderOptions = {}) {
    this.mimeType = settings.mimeType ?? '';
    this.settings = settings;
    FakeRecorder.last = this;
  }
  start() {
    this.state = 'recording';
  }
  pause() {
    this.state = 'paused';
  }
  resume() {
    this.state = 'recording';
  }
  requestData() {
    this.ondataavailable?.({ data: new Blob(['sound']) });
  }
  stop() {
    this.state = 'inactive';
    this.flush();
  }
  flush() {
    this.requestData();
    this.onstop?.();
  }
}

let grant: () => void;
let stopped: number;
const stream = { getTracks: () => [{ stop: () => (stopped += 1) }] } as unknown as MediaStream;

beforeEach(() => {
  vi.useFakeTimers();
  stopped = 0;
  const permission = new Promise((resolve) => {
    grant = () => resolve(stream);
  });
  vi.stubGlobal('MediaRecorder', FakeRecorder);
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: () => permission } });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function setUp(options: Partial<RecorderOptions> = {}) {
  const done: Recording[] = [];
  const recorder = createRecorder(() => ({
    maxSeconds: 30,
    mimeTypes: ['audio/webm', 'audio/mp4'],
    onDone: (recording) => done.push(recording),
    onFailure: (_reason, error) => {
      throw error;
    },
    ...options,
  }));
  return { done, recorder };
}

async function startRecording(options?: Partial<RecorderOptions>) {
  const { done, recorder } = setUp(options);
  grant();
  await recorder.start();
  return { done, recorder };
}

test('a recording stops at its limit and releases the microphone', async () => {
  const { done } = await startRecording();
  vi.advanceTimersByTime(29_999);
  expect([done.length, stopped]).toEqual([0, 0]);
  vi.advanceTimersByTime(1);
  expect([done.length, stopped]).toEqual([1, 1]);
  expect(done[0]).toMatchObject({ seconds: 30, file: { type: 'audio/mp4', size: 5 } });
});

test.each(['stop', 'cancel'] as const)('permission granted after %s() records nothing and releases the microphone', async (end) => {
  const { done, recorder } = setUp();
  const started = recorder.start();
  recorder[end]();
  grant();
  await started;
  vi.advanceTimersByTime(60_000);
  expect([done.length, stopped, recorder.stream()]).toEqual([0, 1, undefined]);
});

test('a cancelled recording is discarded', async () => {
  const { done, recorder } = await startRecording();
  recorder.cancel();
  vi.advanceTimersByTime(60_000);
  expect([done.length, stopped]).toEqual([0, 1]);
});

test('paused time does not count, and the audio so far is available while paused', async () => {
  const { recorder } = await startRecording();
  vi.advanceTimersByTime(1600);
  recorder.pause();
  vi.advanceTimersByTime(60_000);
  expect(recorder.recorded()?.size).toBe(5);
  recorder.resume();
  vi.advanceTimersByTime(1400);
  expect(await recorder.stop()).toMatchObject({ seconds: 3, file: { size: 10 } });
});

test.each([
  ['delivers its data', () => FakeRecorder.prototype.flush.call(FakeRecorder.last), 5],
  ['times out', () => vi.advanceTimersByTime(20_000), 0],
])('stopping twice finishes the recording once, when the browser %s', async (_name, settle, size) => {
  const { done, recorder } = await startRecording();
  FakeRecorder.last.flush = () => {};
  const stops = [recorder.stop(), recorder.stop()];
  settle();
  expect([done.length, done[0]?.file.size, stopped]).toEqual([1, size, 1]);
  expect(await Promise.all(stops)).toEqual([done[0], done[0]]);
});

test.each(['stop', 'cancel'] as const)('%s() leaves the stream of a capture open', async (end) => {
  const { recorder } = await startRecording({ capture: { stream }, videoBitsPerSecond: 2_500_000 });
  await recorder[end]();
  expect([FakeRecorder.last.state, FakeRecorder.last.settings.videoBitsPerSecond, stopped]).toEqual(['inactive', 2_500_000, 0]);
});

test('falls back to the next constraints when the first are rejected', async () => {
  const getUserMedia = vi.fn().mockRejectedValueOnce(new Error('Overconstrained')).mockResolvedValue(stream);
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
  const { recorder } = await startRecording({ constraints: [{ audio: { echoCancellation: true } }, { audio: true }] });
  expect([getUserMedia.mock.lastCall, recorder.stream()]).toEqual([[{ audio: true }], stream]);
});

test.each([
  ['unsupported', 'navigator', {}, 0],
  ['denied', 'navigator', { mediaDevices: { getUserMedia: () => Promise.reject(new Error('Not allowed')) } }, 0],
  ['recorder', 'MediaRecorder', undefined, 1],
])('reports the failure "%s" and returns to idle', async (reason, global, replacement, stoppedTracks) => {
  vi.stubGlobal(global, replacement);
  const onFailure = vi.fn();
  const onState = vi.fn();
  await startRecording({ onFailure, onState });
  expect(onFailure).toHaveBeenCalledExactlyOnceWith(reason, expect.any(Error));
  expect([onState.mock.lastCall?.[0], stopped]).toEqual(['idle', stoppedTracks]);
});
