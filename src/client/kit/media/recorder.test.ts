import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createRecorder, type Recording } from './recorder.ts';

class FakeRecorder {
  static isTypeSupported = (type: string) => type === 'audio/mp4';
  state = 'inactive';
  mimeType: string;
  ondataavailable?: (event: { data: Blob }) => void;
  onstop?: () => void;
  constructor(_stream: unknown, options?: { mimeType: string }) {
    this.mimeType = options?.mimeType ?? '';
  }
  start() {
    this.state = 'recording';
  }
  stop() {
    this.state = 'inactive';
    this.ondataavailable?.({ data: new Blob(['sound']) });
    this.onstop?.();
  }
}

let grant: () => void;
let stopped: number;

beforeEach(() => {
  vi.useFakeTimers();
  stopped = 0;
  const stream = { getTracks: () => [{ stop: () => (stopped += 1) }] };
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

function setUp() {
  const done: Recording[] = [];
  const recorder = createRecorder(() => ({
    limit: 30,
    types: ['audio/webm', 'audio/mp4'],
    onDone: (recording) => done.push(recording),
    onFailure: (error) => {
      throw error;
    },
  }));
  return { done, recorder };
}

test('a recording ends at its limit and lets go of the microphone', async () => {
  const { done, recorder } = setUp();
  const started = recorder.start();
  grant();
  await started;
  vi.advanceTimersByTime(29_999);
  expect([done.length, stopped]).toEqual([0, 0]);
  vi.advanceTimersByTime(1);
  expect([done.length, stopped]).toEqual([1, 1]);
  expect(done[0]).toMatchObject({ seconds: 30, file: { type: 'audio/mp4', size: 5 } });
});

test.each(['stop', 'cancel'] as const)('a permission that comes after "%s" opens nothing', async (end) => {
  const { done, recorder } = setUp();
  const started = recorder.start();
  recorder[end]();
  grant();
  await started;
  vi.advanceTimersByTime(60_000);
  expect([done.length, stopped, recorder.stream()]).toEqual([0, 1, undefined]);
});

test('a cancelled recording hands nothing over', async () => {
  const { done, recorder } = setUp();
  const started = recorder.start();
  grant();
  await started;
  recorder.cancel();
  vi.advanceTimersByTime(60_000);
  expect([done.length, stopped]).toEqual([0, 1]);
});
