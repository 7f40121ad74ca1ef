// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { holdPlayback, pauseRequested } from '#/services/lib/index.ts';
import { feedMediaHandoffs, handoffFeedMedia, resumeFeedMedia } from '../card/handoff.ts';
import type { FeedVideoPlayerProps } from '../types.ts';
import FeedVideoPlayer from './FeedVideoPlayer.tsx';

const DRUM = '/drum.webm';
const SOUND = 'kelumi_feed_sound_enabled';

/** State of the fake media elements: they play and pause at once, and can block unmuted playback. */
const browser = { playing: new WeakSet<Element>(), blocksSound: false, blocksAutoplay: false };
let observers: { targets: Set<Element>; report: IntersectionObserverCallback }[];
let root: Root;

beforeEach(() => {
  localStorage.clear();
  feedMediaHandoffs.clear();
  observers = [];
  browser.blocksSound = false;
  browser.blocksAutoplay = false;
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      targets = new Set<Element>();
      report: IntersectionObserverCallback;
      constructor(report: IntersectionObserverCallback) {
        this.report = report;
        observers.push(this);
      }
      observe = (target: Element) => this.targets.add(target);
      unobserve = (target: Element) => this.targets.delete(target);
      disconnect = () => this.targets.clear();
    },
  );
  const media = HTMLMediaElement.prototype;
  vi.spyOn(media, 'paused', 'get').mockImplementation(function (this: HTMLMediaElement) {
    return !browser.playing.has(this);
  });
  vi.spyOn(media, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    if (browser.blocksAutoplay || (browser.blocksSound && !this.muted)) throw new DOMException('No sound.', 'NotAllowedError');
    browser.playing.add(this);
    this.dispatchEvent(new Event('playing'));
  });
  vi.spyOn(media, 'pause').mockImplementation(function (this: HTMLMediaElement) {
    browser.playing.delete(this);
  });
  vi.spyOn(media, 'load').mockImplementation(() => undefined);
});
afterEach(async () => {
  await act(async () => root.unmount());
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

async function render(...players: Partial<FeedVideoPlayerProps>[]) {
  const page = document.createElement('div');
  root = createRoot(page);
  await act(async () => root.render(players.map((props, index) => <FeedVideoPlayer key={String(index)} src={DRUM} {...props} />)));
  return [...page.querySelectorAll('video')];
}

/** Reports the same visible fraction for all given videos in one observer callback. */
const setVisible = (ratio: number, ...videos: HTMLVideoElement[]) =>
  act(async () => {
    for (const observer of observers) {
      const entries = videos
        .map((video) => video.parentElement as HTMLElement)
        .filter((box) => observer.targets.has(box))
        .map((target) => ({ target, isIntersecting: ratio > 0, intersectionRatio: ratio }));
      observer.report(entries as unknown as IntersectionObserverEntry[], observer as unknown as IntersectionObserver);
    }
  });

const state = (videos: HTMLVideoElement[]) =>
  videos.map((video) => `${video.getAttribute('src') ?? 'empty'} ${video.paused ? 'paused' : 'playing'}`);

const playBadges = (videos: HTMLVideoElement[]) => videos.map((video) => video.parentElement?.querySelector('.lucide-play') !== null);

test('only the most visible video plays, and it goes on while another is as visible', async () => {
  const videos = await render({ src: '/a.webm' }, { src: '/b.webm' });
  const [first, second] = videos as [HTMLVideoElement, HTMLVideoElement];
  await setVisible(0.6, first);
  expect(state(videos)).toEqual(['empty paused', 'empty paused']);
  await setVisible(0.7, first, second);
  expect(state(videos)).toEqual(['/a.webm playing', '/b.webm paused']);
  await setVisible(0.9, second);
  await setVisible(0.9, first);
  expect(state(videos)).toEqual(['/a.webm paused', '/b.webm playing']);
  await setVisible(0.2, second);
  expect(state(videos)).toEqual(['/a.webm playing', 'empty paused']);
});

test('a "playing" event that arrives after the pause does not start the video again', async () => {
  const videos = await render({ src: '/a.webm' }, { src: '/b.webm' });
  await setVisible(0.7, ...videos);
  await setVisible(0.9, videos[1] as HTMLVideoElement);
  await act(async () => videos[0]?.dispatchEvent(new Event('playing')));
  expect(state(videos)).toEqual(['/a.webm paused', '/b.webm playing']);
});

test('a video pauses while something covers the page, and is the one that goes on afterwards', async () => {
  const videos = await render({ src: '/a.webm' }, { src: '/b.webm' });
  await setVisible(0.9, videos[1] as HTMLVideoElement);
  await setVisible(0.9, ...videos);
  let uncover = () => {};
  await act(async () => {
    uncover = holdPlayback('notifications');
  });
  expect(state(videos)).toEqual(['/a.webm paused', '/b.webm paused']);
  await act(async () => uncover());
  expect(state(videos)).toEqual(['/a.webm paused', '/b.webm playing']);
});

test('after a request to pause all media, a play icon shows until a video is scrolled', async () => {
  const videos = await render({ src: '/a.webm' }, { src: '/b.webm' });
  await setVisible(0.9, ...videos);
  await act(async () => pauseRequested.send());
  expect(state(videos)).toEqual(['/a.webm paused', '/b.webm paused']);
  expect(playBadges(videos)).toEqual([true, false]);
  await setVisible(0.8, videos[0] as HTMLVideoElement);
  expect(state(videos)).toEqual(['/a.webm paused', '/b.webm playing']);
  expect(playBadges(videos)).toEqual([false, false]);
});

test('the playing copy of a video hands its position to the viewer, and every copy continues from where the viewer was', async () => {
  const videos = await render({}, {}, {});
  const [other, playing] = videos as [HTMLVideoElement, HTMLVideoElement];
  await setVisible(0.7, other);
  await setVisible(0.9, playing);
  playing.currentTime = 12;
  await act(async () => handoffFeedMedia.send({ src: DRUM.slice(1) }));
  expect(feedMediaHandoffs.get(DRUM)).toEqual({ currentTime: 12, muted: true });

  feedMediaHandoffs.set(DRUM, { currentTime: 15, muted: false });
  await act(async () => resumeFeedMedia.send({ src: '/other.webm' }));
  expect(playing.currentTime).toBe(12);
  await act(async () => resumeFeedMedia.send({ src: DRUM }));
  expect([playing.currentTime, other.currentTime]).toEqual([15, 15]);
});

test('if sound is blocked the video plays muted and the sound preference is kept', async () => {
  localStorage.setItem(SOUND, 'true');
  browser.blocksSound = true;
  const videos = await render({});
  await setVisible(0.7, ...videos);
  expect([videos[0]?.muted, videos[0]?.paused, localStorage.getItem(SOUND)]).toEqual([true, false, 'true']);
});

test('a video whose autoplay is blocked shows a play icon, and starts when it is unmuted', async () => {
  browser.blocksAutoplay = true;
  const videos = await render({});
  await setVisible(0.7, ...videos);
  expect([state(videos), playBadges(videos)]).toEqual([[`${DRUM} paused`], [true]]);
  browser.blocksAutoplay = false;
  await act(async () => videos[0]?.parentElement?.querySelector<HTMLElement>('[title="Unmute"]')?.click());
  expect([state(videos), playBadges(videos)]).toEqual([[`${DRUM} playing`], [false]]);
});

test('a video that fails to load is retried at growing intervals', async () => {
  vi.useFakeTimers();
  // happy-dom lacks it.
  vi.stubGlobal('MediaError', { MEDIA_ERR_DECODE: 3 });
  const [video] = (await render({})) as [HTMLVideoElement];
  await setVisible(0.7, video);
  Object.defineProperty(video, 'error', { value: { code: 2 } });
  const load = vi.mocked(video.load);
  const loadsWithin = async (ms: number) => {
    load.mockClear();
    await act(async () => void (await vi.advanceTimersByTimeAsync(ms)));
    return load.mock.calls.length > 0;
  };
  for (const wait of [500, 1000, 2000, 4000]) {
    await act(async () => void video.dispatchEvent(new Event('error')));
    expect([await loadsWithin(wait - 1), await loadsWithin(1)]).toEqual([false, true]);
  }
});

test('a video whose picture the browser cannot decode stops and says so', async () => {
  const [video] = (await render({})) as [HTMLVideoElement];
  await setVisible(0.7, video);
  expect(video.paused).toBe(false);
  Object.defineProperty(video, 'videoWidth', { value: 0 });
  const playFor = (seconds: number) => {
    Object.defineProperty(video, 'played', { value: { length: 1, start: () => 0, end: () => seconds }, configurable: true });
    return act(async () => video.dispatchEvent(new Event('timeupdate')));
  };
  Object.defineProperty(video, 'readyState', { value: 0, configurable: true });
  await playFor(1);
  expect(video.paused).toBe(false);
  Object.defineProperty(video, 'readyState', { value: 1, configurable: true });
  await playFor(0.3);
  expect(video.paused).toBe(false);
  await playFor(1);
  expect(video.paused).toBe(true);
  expect(video.parentElement?.textContent).toContain('This video could not be loaded.');
});
