/*
 * Builds a demo's history by replaying scripted actions through a `DemoClient`. The generator
 * pairs each deferred call with its age in minutes, and nothing is sent until the whole list has
 * been collected and sorted oldest first. Posts and comments get their ids only when their own
 * action runs, and later actions read those ids through shared closures. An action that depends on
 * another therefore needs a smaller age, and the actions must be awaited one by one.
 */
import { mock } from 'node:test';
import { DemoClient, type DemoEnv } from './client.ts';
import { CONVERSATIONS, TIPS } from './messagesAndTips.ts';
import { HANDLES, type Handle, personOf, SCREENSHOT_USER } from './people.ts';
import { type DemoComment, POSTS } from './posts.ts';

const HOUR = 60;
const DAY = 24 * HOUR;
/** When everybody last read their notifications. */
const READ_MINUTES_AGO = 38;

/**
 * All users except `without`, rotated by `turn` so that posts get different likers. `SCREENSHOT_USER` comes last two times out of three,
 * or the screenshots would show only liked posts.
 */
function otherUsers(without: Handle, turn: number): Handle[] {
  const others = HANDLES.filter((handle) => handle !== without && handle !== SCREENSHOT_USER);
  const first = (turn * 5) % others.length;
  const rotated = [...others.slice(first), ...others.slice(0, first)];
  if (without === SCREENSHOT_USER) return rotated;
  return turn % 3 === 0 ? [SCREENSHOT_USER, ...rotated] : [...rotated, SCREENSHOT_USER];
}

/** The demo's timeline: each action with how many minutes ago it happened. */
function* timeline(client: DemoClient): Generator<[minutesAgo: number, action: () => Promise<unknown>]> {
  yield [9 * DAY, () => Promise.all(HANDLES.map((handle) => client.join(handle)))];
  for (const [index, handle] of HANDLES.entries()) {
    const { follows, deposits } = personOf(handle);
    for (const [turn, target] of follows.entries()) {
      // Everybody's newest follow is from today.
      const isNewest = turn === follows.length - 1;
      // Ages are in minutes. The last handle's newest follow is 18 minutes old and that of the
      // handle before it 113, while an older follow at index 1, turn 2 is 11520 - 420 - 82 =
      // 11018, still later than the joins at nine days.
      yield [
        isNewest ? 18 + (HANDLES.length - 1 - index) * 95 : 8 * DAY - index * 7 * HOUR - turn * 41,
        () => client.follow(handle, target),
      ];
    }
    for (const [turn, naira] of deposits.slice(1).entries()) yield [(2 + turn) * DAY, () => client.deposit(handle, naira)];
  }

  for (const [index, post] of POSTS.entries()) {
    const age = post.hoursAgo * HOUR;
    let id = '';
    yield [age, async () => (id = await client.publish(post))];
    const others = otherUsers(post.by, index);
    /** Spreads `count` events over the post's age, most of them soon after publishing. */
    const minutesAgoOf = (turn: number, count: number) => age * (1 - 0.9 * ((turn + 1) / (count + 1)) ** 2);

    for (let view = 0; view < post.views; view += 1)
      yield [minutesAgoOf(view, post.views), () => client.engage(id, others[view], 'view', { viewSessionId: `guest-${view}` })];
    for (const [turn, actor] of others.slice(0, post.likes).entries())
      yield [minutesAgoOf(turn, post.likes), () => client.engage(id, actor, 'like', { liked: true })];
    for (const actor of otherUsers(post.by, index + 1).slice(0, 2))
      yield [age * 0.4, () => client.engage(id, actor, 'bookmark', { bookmarked: true })];
    if (post.reel && post.media[0]?.endsWith('.mp4'))
      for (const actor of otherUsers(post.by, index + 2).slice(0, 4))
        yield [age * 0.35, () => client.engage(id, actor, 'save_sound', { saved: true })];
    for (const actor of others.slice(0, post.likes / 3)) yield [age * 0.3, () => client.engage(id, actor, 'share', {})];
    // Expands the tallies into one option index per vote, so [2, 0, 1] becomes [0, 0, 2]; a post
    // without a poll yields no votes.
    const votes = (post.poll?.votes ?? []).flatMap((count, option) => Array<number>(count).fill(option));
    for (const [turn, option] of votes.entries())
      yield [minutesAgoOf(turn, votes.length), () => client.vote(id, others[turn] ?? post.by, option)];

    function* commentEvents(comments: DemoComment[], from: number, parent?: { id: string }): ReturnType<typeof timeline> {
      for (const [turn, entry] of comments.entries()) {
        const { by, likes = 0, replies = [] } = entry;
        const minutesAgo = from * (1 - (0.5 * (turn + 1)) / (comments.length + 1));
        // An object, since the nested call for replies gets it before the id exists; the id is
        // read only when a reply's action runs.
        const comment = { id: '' };
        yield [minutesAgo, async () => (comment.id = await client.comment(id, entry, parent?.id))];
        // The factor falls by 0.07 per like, from 0.95 to 0.04 at position 13, so up to 14 likes
        // stay in the past.
        for (const [position, actor] of otherUsers(by, turn + 1)
          .slice(0, likes)
          .entries())
          yield [
            minutesAgo * (0.95 - 0.07 * position),
            () => client.engage(id, actor, 'comment_like', { commentId: comment.id, liked: true }),
          ];
        yield* commentEvents(replies, minutesAgo, comment);
      }
    }
    yield* commentEvents(post.comments ?? [], age);
  }

  for (const tip of TIPS) yield [tip.hoursAgo * HOUR, () => client.tip(tip)];
  for (const [one, other, messages] of CONVERSATIONS)
    for (const message of messages) yield [message.minutesAgo, () => client.write(message, message.by === one ? other : one)];
  for (const handle of HANDLES) yield [READ_MINUTES_AGO, () => client.readNotifications(handle)];
}

/** Replays the timeline through the API, with the clock mocked to the time of each action. */
export async function seedDemoData(env: DemoEnv): Promise<void> {
  await using client = await DemoClient.open(env);
  const now = Date.now();
  const events = [...timeline(client)].sort(([one], [other]) => other - one);
  // Only `Date` is mocked, so Node's other timers stay real while the actions are awaited.
  mock.timers.enable({ apis: ['Date'], now });
  try {
    for (const [minutesAgo, action] of events) {
      mock.timers.setTime(now - Math.round(minutesAgo * 60_000));
      await action();
    }
  } finally {
    mock.timers.reset();
  }
}
