import type { Page } from 'playwright-core';

/** Watches the page's cameras, microphones and recorders. Wait for data before stopping: a stalled encoder may have none yet. */
export async function watchDevices(page: Page) {
  const seen = await page.evaluateHandle(() => {
    const state = { tracks: [] as MediaStreamTrack[], recording: { hasData: false } };
    const getUserMedia = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
    navigator.mediaDevices.getUserMedia = async (constraints) => {
      const stream = await getUserMedia(constraints);
      state.tracks.push(...stream.getTracks());
      return stream;
    };
    const { start } = MediaRecorder.prototype;
    MediaRecorder.prototype.start = function (timeSlice) {
      const recording = { hasData: false };
      state.recording = recording;
      let bytes = 0;
      // A recorder without time slices would deliver nothing before it stops.
      const timer = setInterval(() => this.state === 'recording' && this.requestData(), 100);
      this.addEventListener('dataavailable', ({ data }) => {
        bytes += data.size;
        recording.hasData = bytes > 500;
        if (recording.hasData) clearInterval(timer);
      });
      start.call(this, timeSlice);
    };
    return state;
  });
  return {
    waitForData: () => page.waitForFunction(({ recording }) => recording.hasData, seen),
    waitForRelease: () => page.waitForFunction(({ tracks }) => tracks.every(({ readyState }) => readyState === 'ended'), seen),
  };
}
