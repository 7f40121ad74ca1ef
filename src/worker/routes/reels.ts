import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';
import { ensureCreatorBadgeTable } from './reelSchema.ts';
import { reelBookmarks } from './reels/bookmarks.ts';
import { reelsFeed } from './reels/feed.ts';

export const handleReelsRoutes = defineRoutes(
  '/api/reels',
  [
    ['GET', /^\/(?<id>[\w-]+)\/bookmarks$/, reelBookmarks],
    ['GET', /^(?:\/feed|\/)?$/, reelsFeed],
  ],
  {
    before: ({ db }) => ensureCreatorBadgeTable(db),
    notFound: (request, path) => errorResponse(`Route not found: ${request.method} /api/reels${path}`, 'NOT_FOUND', 404),
  },
);
