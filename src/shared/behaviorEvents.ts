/** Every event that ranking learns from, and how much it raises or lowers the user's interest in its category and creator. */
export const WEIGHTS = {
  feed_view: 0.18,
  feed_dwell: 0.45,
  feed_not_interested: -2,
  reel_view: 0.15,
  reel_complete: 1.2,
  reel_replay: 1.5,
  reel_skip: -0.9,
  reel_hide: -2.5,
  profile_view: 0.45,
  follow: 2.2,
  unfollow: -2.2,
  like: 0.9,
  unlike: -0.9,
  comment_create: 1.1,
  share: 1.8,
  save: 1.4,
  tip: 2.5,
  game_play: 0.7,
};

export type BehaviorEventType = keyof typeof WEIGHTS;

export const isBehaviorEventType = (name: string): name is BehaviorEventType => Object.hasOwn(WEIGHTS, name);
