// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { feedMediaHandoffs, handoffFeedMedia, resumeFeedMedia } from '../card/handoff.ts';
import type { FeedVideoPlayerProps } from '../types.ts';
import FeedVideoPlayer from './FeedVideoPlayer.tsx';

const DRUM = '/drum.webm';
const SOUND = 'kelumi_feed_sound_enabled';

/** The browser plays and pauses at once, and may refuse sound. */
const stage = { playing: new WeakSet<Element>(), refusesSound: false };
let observers: { targets: Set<Element>; report: IntersectionObserverCallback }[];
let root: Root;

beforeEach(() => {
  localStorage.clear();
  feedMediaHandoffs.clear();
  observers = [];
  stage.refusesSound = false;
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
    return !stage.playing.has(this);
  });
  vi.spyOn(media, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    if (stage.refusesSound && !this.muted) throw new DOMException('No sound.', 'NotAllowedError');
    stage.playing.add(this);
    this.dispatchEvent(new Event('playing'));
  });
  vi.spyOn(media, 'pause').mockImplementation(function (this: HTMLMediaElement) {
    stage.playing.delete(this);
  });
  vi.spyOn(media, 'load').mockImplementation(() => undefined);
});
afterEach(async () => {
  await act(async () => root.unmount());
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

async function draw(...players: Partial<FeedVideoPlayerProps>[]) {
  const page = document.createElement('div');
  root = createRoot(page);
  await act(async () => root.render(players.map((props, index) => <FeedVideoPlayer key={String(index)} src={DRUM} {...props} />)));
  return [...page.querySelectorAll('video')];
}

/** How much of the clips is on screen, all told in one go. */
const look = (share: number, ...videos: HTMLVideoElement[]) =>
  act(async () => {
    for (const observer of observers) {
      const entries = videos
        .map((video) => video.parentElement as HTMLElement)
        .filter((box) => observer.targets.has(box))
        .map((target) => ({ target, isIntersecting: share > 0, intersectionRatio: share }));
      observer.report(entries as unknown as IntersectionObserverEntry[], observer as unknown as IntersectionObserver);
    }
  });

const state = (videos: HTMLVideoElement[]) =>
  videos.map((video) => `${video.getAttribute('src') ?? 'empty'} ${video.paused ? 'rests' : 'plays'}`);

test('a clip holds its source and plays while most of it is on screen, and only one plays', async () => {
  const videos = await draw({ src: '/a.webm' }, { src: '/b.webm' });
  const [first, second] = videos as [HTMLVideoElement, HTMLVideoElement];
  await look(0.6, first);
  expect(state(videos)).toEqual(['empty rests', 'empty rests']);
  await look(0.7, first, second);
  expect(state(videos)).toEqual(['/a.webm rests', '/b.webm plays']);
  await look(0.9, first);
  expect(state(videos)).toEqual(['/a.webm plays', '/b.webm rests']);
  await look(0.2, first);
  expect(state(videos)).toEqual(['empty rests', '/b.webm rests']);
});

test('the playing copy of a clip is handed to the viewer and goes on where it stood', async () => {
  const videos = await draw({}, {}, {});
  const [playing, rival] = videos as [HTMLVideoElement, HTMLVideoElement];
  await look(0.7, rival, playing);
  await look(0.9, playing);
  playing.currentTime = 12;
  await act(async () => handoffFeedMedia.send({ src: DRUM.slice(1) }));
  expect(feedMediaHandoffs.get(DRUM)).toEqual({ currentTime: 12, muted: true, wasPlaying: true });
  expect(playing.paused).toBe(true);

  playing.currentTime = 0;
  await act(async () => resumeFeedMedia.send({ src: '/other.webm' }));
  expect(playing.paused).toBe(true);
  await act(async () => resumeFeedMedia.send({ src: DRUM }));
  expect([playing.currentTime, playing.paused, rival.paused]).toEqual([12, false, true]);
  expect(feedMediaHandoffs.size).toBe(0);
});

test('a refused sound leaves the clip playing without it, and the wish for sound stays', async () => {
  localStorage.setItem(SOUND, 'true');
  stage.refusesSound = true;
  const videos = await draw({});
  await look(0.7, ...videos);
  expect([videos[0]?.muted, videos[0]?.paused, localStorage.getItem(SOUND)]).toEqual([true, false, 'true']);
});

test('a clip that cannot be loaded is tried three more times', async () => {
  vi.useFakeTimers();
  const [video] = (await draw({})) as [HTMLVideoElement];
  await look(0.7, video);
  const load = vi.mocked(video.load);
  load.mockClear();
  for (let failure = 0; failure < 5; failure += 1) {
    await act(async () => {
      video.dispatchEvent(new Event('error'));
      await vi.advanceTimersByTimeAsync(500);
    });
  }
  expect(load).toHaveBeenCalledTimes(3);
});
