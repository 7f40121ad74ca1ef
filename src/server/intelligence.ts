// Learns each user's interests from behaviour events and ranks feeds by them.
export { clamp, recordBehaviorEvent, WEIGHTS } from './intelligence/behaviorEvents.ts';
export { type RankableItem, rankContentForUser, rankReelsForUser } from './intelligence/ranking.ts';
