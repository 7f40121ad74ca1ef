/*
 * Maps the social graph paths to their handlers, which are grouped by discovery, follows,
 * relationships and reports. `listFollows` is called once per entry and returns the handler, set
 * up with the method to use and a number: 100 for the caller's own lists, 50 for those of others.
 */
import { defineMemberRoutes } from '../memberRoutes.ts';
import { dismissSuggestion, matchContacts, searchPeople, suggestPeople } from './socialGraph/discovery.ts';
import { countFollows, follow, listFollows, unfollow } from './socialGraph/follows.ts';
import { block, mute, showRelationship, unblock, unmute } from './socialGraph/relationship.ts';
import { reportContent } from './socialGraph/reports.ts';

/**
 * "/me/followers" also fits "/:identifier/followers", so the "/me" entries stand before the
 * general ones. `countFollows` serves both forms and must cope without an `identifier`.
 */
export const handleSocialGraphRoutes = defineMemberRoutes(
  '/api/social',
  [
    ['GET', '/search', searchPeople],
    ['GET', '/discovery/people-you-may-love', suggestPeople],
    ['POST', '/discovery/contacts', matchContacts],
    ['POST', '/reports', reportContent],
    ['POST', '/discovery/dismiss/:identifier', dismissSuggestion],
    ['GET', '/me/followers', listFollows('getFollowers', 100)],
    ['GET', '/me/following', listFollows('getFollowing', 100)],
    ['GET', '/me/counts', countFollows],
    ['GET', '/relationship/:identifier', showRelationship],
    ['GET', '/:identifier/followers', listFollows('getFollowers', 50)],
    ['GET', '/:identifier/following', listFollows('getFollowing', 50)],
    ['GET', '/:identifier/counts', countFollows],
    ['POST', '/:identifier/follow', follow],
    ['DELETE', '/:identifier/follow', unfollow],
    ['POST', '/:identifier/block', block],
    // Unblock and unmute take ids only, because a handle may have passed to another user since.
    ['DELETE', '/:userId/block', unblock],
    ['POST', '/:identifier/mute', mute],
    ['DELETE', '/:userId/mute', unmute],
  ],
  { notFound: () => 'Social graph route not found.' },
);
