// Learns each user's interests from behaviour events and ranks feeds by them.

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
