import type { Route } from '../../router.ts';
import { homeFeed } from './feed.ts';
import { listCreatorComments } from './listsOfComments.ts';
import { listBookmarks, listCreatorPosts, listLikedPosts, listMyPosts } from './listsOfPosts.ts';
import { listSavedSounds } from './listsOfSounds.ts';

/** The Home feed and the lists of a profile. */
export const listRoutes: Route[] = [
  ['GET', '/mine', listMyPosts],
  ['GET', '/liked', listLikedPosts],
  ['GET', '/saved-sounds', listSavedSounds],
  ['GET', '/bookmarks', listBookmarks],
  ['GET', '/creator/:identifier/comments', listCreatorComments],
  // No path parameter, so that a malformed percent escape reaches the handler and gets its 400.
  ['GET', /^\/creator\//, listCreatorPosts],
  ['GET', /^(?:\/feed|\/)?$/, homeFeed],
];
