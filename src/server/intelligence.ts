// Learns each user's interests from behaviour events and ranks feeds by them.
export { clamp, getHiddenIds, recordBehaviorEvent } from './intelligence/behaviorEvents.ts';
export { type RankableItem, rankContentForUser } from './intelligence/ranking.ts';
