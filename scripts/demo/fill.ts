/*
 * Turns the demo's people, posts, talks and tips into one list of timed actions and replays them,
 * oldest first. The generator only describes the actions: `fillWorld` exhausts and sorts it before
 * the first one runs. Ids that exist only after publishing are therefore kept in variables that
 * later actions read when they run. Each action is awaited before the clock moves on.
 */
import { mock } from 'node:test';
import { HANDLES, type Handle, personOf, READER } from './people.ts';
import { type DemoComment, POSTS } from './posts.ts';
import { CONVERSATIONS, TIPS } from './talk.ts';
import { type DemoEnv, DemoWorld } from './world.ts';

const HOUR = 60;
const DAY = 24 * HOUR;

/**
 * All users except one, rotated by `turn` so that posts get different likers. The reader comes last two times out of three,
 * or the screenshots would show only liked posts.
 */
function crowd(without: Handle, turn: number): Handle[] {
  const others = HANDLES.filter((handle) => handle !== without && handle !== READER);
  // With ten others this alternates between 0 and 5; with eleven, when the reader is left out,
  // eleven turns give eleven different starts.
  const first = (turn * 5) % others.length;
  const rotated = [...others.slice(first), ...others.slice(0, first)];
  if (without === READER) return rotated;
  return turn % 3 === 0 ? [READER, ...rotated] : [...rotated, READER];
}

/** The demo's timeline: each action with how many minutes ago it happened. */
function* timeline(world: DemoWorld): Generator<[minutesAgo: number, action: () => Promise<unknown>]> {
  yield [9 * DAY, () => Promise.all(HANDLES.map((handle) => world.join(handle)))];
  // The last follow is about 113 hours ago (8 days less 77 hours and 3 * 41 minutes), still before
  // the oldest post, at 98 hours.
  for (const [index, handle] of HANDLES.entries())
    for (const [turn, whom] of personOf(handle).follows.entries())
      yield [8 * DAY - index * 7 * HOUR - turn * 41, () => world.follow(handle, whom)];

  for (const [index, post] of POSTS.entries()) {
    const age = post.hoursAgo * HOUR;
    // Declared inside the loop, so that each post's actions share their own id. It is empty until
    // the publish action has run.
    let id = '';
    yield [age, async () => (id = await world.publish(post))];
    const others = crowd(post.by, index);
    /** Spreads `count` events over the post's age, most of them soon after publishing. */
    const later = (turn: number, count: number) => age * (1 - 0.9 * ((turn + 1) / (count + 1)) ** 2);

    // `later` stays below the post's age, so nothing precedes publishing: with 9 events the first
    // falls at 0.991 of the age and the last at 0.271. Beyond the end of `others` the viewer is
    // undefined and only the session id differs.
    for (let view = 0; view < post.views; view += 1)
      yield [later(view, post.views), () => world.engage(id, others[view], 'view', { viewSessionId: `guest-${view}` })];
    for (const [turn, who] of others.slice(0, post.likes).entries())
      yield [later(turn, post.likes), () => world.engage(id, who, 'like', { liked: true })];
    for (const who of others.slice(0, 2)) yield [age * 0.4, () => world.engage(id, who, 'bookmark', { bookmarked: true })];
    // Turns counts into one option index per voter: [2, 6, 2] becomes two 0s, six 1s and two 2s.
    const votes = (post.poll?.votes ?? []).flatMap((count, option) => Array<number>(count).fill(option));
    for (const [turn, option] of votes.entries()) yield [later(turn, votes.length), () => world.vote(id, others[turn] ?? post.by, option)];

    function* discuss(comments: DemoComment[], from: number, parent?: { id: string }): ReturnType<typeof timeline> {
      for (const [turn, { by, text, likes = 0, replies = [] }] of comments.entries()) {
        const minutesAgo = from * (1 - (0.5 * (turn + 1)) / (comments.length + 1));
        // An object rather than a string, because replies receive it before the comment has an id
        // and read `parent.id` when they run.
        const comment = { id: '' };
        yield [minutesAgo, async () => (comment.id = await world.comment(id, by, text, parent?.id))];
        for (const [place, who] of crowd(by, turn + 1)
          .slice(0, likes)
          .entries())
          yield [minutesAgo * (0.9 - 0.08 * place), () => world.engage(id, who, 'comment_like', { commentId: comment.id, liked: true })];
        yield* discuss(replies, minutesAgo, comment);
      }
    }
    yield* discuss(post.comments ?? [], age);
  }

  for (const tip of TIPS) yield [tip.hoursAgo * HOUR, () => world.tip(tip)];
  for (const [one, other, messages] of CONVERSATIONS)
    for (const message of messages) yield [message.minutesAgo, () => world.write(message, message.by === one ? other : one)];
  // Whatever happens in the last hour, such as the tip of half an hour ago, comes after this
  // reading.
  for (const handle of HANDLES) yield [HOUR, () => world.readNotifications(handle)];
}

/** Replays the timeline through the API, with the clock mocked to the time of each action. */
export async function fillWorld(env: DemoEnv): Promise<void> {
  await using world = await DemoWorld.open(env);
  const now = Date.now();
  // The sort is stable, so actions of the same minute keep the order in which they were yielded.
  const events = [...timeline(world)].sort(([one], [other]) => other - one);
  // Only Date is mocked. Real timers keep running, so awaited work that depends on them can still
  // finish.
  mock.timers.enable({ apis: ['Date'], now });
  try {
    for (const [minutesAgo, action] of events) {
      mock.timers.setTime(now - Math.round(minutesAgo * 60_000));
      await action();
    }
  } finally {
    // Restores the real clock even when an action throws, and before `world` is disposed of at the
    // end of the function.
    mock.timers.reset();
  }
}
