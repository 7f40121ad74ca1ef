// What people care about, learned from what they do, and the order of feeds that follows from it.

export {
  type BehaviorEventInput,
  clamp,
  getUserInterestScores,
  recordBehaviorEvent,
  WEIGHTS,
} from './intelligence/behaviorEvents.ts';
export { ensureBehaviorTables } from './intelligence/behaviorTables.ts';
export {
  getCreatorAffinities,
  parseCategories,
  type RankableItem,
  rankContentForUser,
  rankReelsForUser,
} from './intelligence/ranking.ts';
