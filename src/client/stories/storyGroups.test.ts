/*
 * Checks grouping, stepping in both directions and video detection on one small set of stories.
 * Positions are written as two digits, group then story, to keep the tables short.
 */
import { expect, test } from 'vitest';
import { groupStories, isVideoStory, nextPosition, previousPosition, type StatusStory, type StoryPosition } from './storyGroups.ts';

const story = (id: string, creatorId: string, more: Partial<StatusStory> = {}): StatusStory => ({
  id,
  creatorId,
  creatorName: 'Ada',
  creatorAvatar: '',
  mediaUrl: '/a.jpg',
  mediaType: 'image',
  ...more,
});

/**
 * Stories 4 and 5 have no creator id and fall back to the name "Ada". That key differs from the id
 * "ada" in case, so they form a third group.
 */
const groups = groupStories([story('1', 'ada'), story('2', 'zik'), story('3', 'ada'), story('4', ''), story('5', '')]);
/**
 * "21" means group 2, story 1, both counted from zero. Only single digits work.
 */
const position = (text: string): StoryPosition => ({ group: Number(text[0]), story: Number(text[1]) });

test('groups stories by creator id, or by name if the id is empty', () => {
  expect(groups.map((group) => group.stories.map(({ id }) => id).join(''))).toEqual(['13', '2', '45']);
});

test.each([
  ['00', '01'],
  ['01', '10'],
  ['21', null],
])('after %s comes %s', (from, to) => {
  // A null expectation passes through unparsed and stands for the end of playback.
  expect(nextPosition(groups, position(from))).toEqual(to && position(to));
});

test.each([
  ['01', 30, '01'],
  ['01', 20, '00'],
  ['10', 20, '01'],
  ['00', 20, '00'],
])('back from %s at %i %% leads to %s', (from, progress, to) => {
  // At 30 the story restarts; at 20 it steps back, except at the very first one, which has nothing
  // before it.
  expect(previousPosition(groups, position(from), progress)).toEqual(position(to));
});

test.each([
  [{ mediaType: 'video' }, true],
  [{ mediaUrl: '/clip.MOV' }, true],
  [{ mediaUrl: '/clip.avi' }, true],
  [{ mediaUrl: 'data:video/mp4;base64,AA' }, true],
  [{ mediaUrl: '/clip.webp' }, false],
])('%o is a video: %s', (more, isVideo) => {
  expect(isVideoStory(story('1', 'ada', more))).toBe(isVideo);
});
