/*
 * Routes reel requests to the feed or to one reel's bookmarks. The feed answers at the bare path,
 * "/" and "/feed".
 */
import { ensureSandboxEntitlementTable } from '../../server/legacySchema.ts';
import { defineRoutes } from '../router.ts';
import { reelBookmarks } from './reels/bookmarks.ts';
import { reelsFeed } from './reels/feed.ts';

export const handleReelsRoutes = defineRoutes(
  '/api/reels',
  [
    ['GET', /^\/(?<id>[\w-]+)\/bookmarks$/, reelBookmarks],
    ['GET', /^(?:\/feed|\/)?$/, reelsFeed],
  ],
  {
    before: ({ db }) => ensureSandboxEntitlementTable(db.db),
  },
);
