/*
 * Serves the advertising screens: a list of the member's own published posts, a fixed wallet
 * summary, and two POST routes that refuse with 503. The route table at the end hands each request
 * to its handler, and only the content handler touches the database. Nothing here writes data.
 */
import { badgeSql } from '../../server/data/badge.ts';
import { asText, parseJson } from '../../server/values.ts';
import { bareHandle } from '../../shared/handle.ts';
import { LOGO_URL } from '../../shared/logo.ts';
import { getFeedAvatarUrl } from '../avatarUrl.ts';
import { currentMediaUrl } from '../media/ownMediaUrl.ts';
import { defineMemberRoutes, type MemberCall } from '../memberRoutes.ts';
import { HttpError } from '../router.ts';
import { successResponse } from '../utils.ts';

/**
 * The columns that listContent selects, under their database names. The counters may be null and
 * are sent as 0.
 */
interface OwnPost {
  id: string;
  caption: string | null;
  post_type: string;
  poster_url: string | null;
  media_urls_json: string | null;
  views_count: number | null;
  likes_count: number | null;
  shares_count: number | null;
}

/** The caller's published posts that can be promoted. */
async function listContent({ db, userId, origin }: MemberCall): Promise<Response> {
  try {
    const author = await db.first(
      `SELECT username, display_name, avatar_url, ${badgeSql('u')} AS creator_badge_active FROM users u WHERE id = ?`,
      userId,
    );
    const username = bareHandle(asText(author?.username));
    const creator = {
      creatorName: asText(author?.display_name) || username || 'Kelumi Creator',
      creatorUsername: `@${username || 'creator'}`,
      creatorAvatar: getFeedAvatarUrl(author?.avatar_url, userId, origin, LOGO_URL),
      isVerified: author?.creator_badge_active === 1,
    };
    // Ordering by id as well keeps the result stable when posts share a created_at, including
    // which of them fall outside the 50.
    const posts = await db.list<OwnPost>(
      `SELECT id, caption, post_type, poster_url, media_urls_json, views_count, likes_count, shares_count FROM posts
       WHERE author_id = ? AND status = 'published' ORDER BY created_at DESC, id DESC LIMIT 50`,
      userId,
    );
    // The poster wins over the media list, of which just the first entry is used. A post with
    // neither, or with a list that cannot be parsed, gets a null mediaUrl.
    const content = posts.map((post) => ({
      id: post.id,
      title: post.caption || 'Kelumi Content',
      type: post.post_type === 'reel' ? 'reel' : 'post',
      ...creator,
      views: post.views_count ?? 0,
      likesCount: post.likes_count ?? 0,
      sharesCount: post.shares_count ?? 0,
      mediaUrl: currentMediaUrl(post.poster_url || parseJson<string[]>(post.media_urls_json, [])[0], origin) || null,
    }));
    return successResponse({ content });
  } catch (error) {
    // A failed read of either the author or the posts is logged and answered as a success with an
    // empty list, so a client cannot tell it from a member without posts.
    console.warn('[KELUMI] Promotable content could not be read:', error);
    return successResponse({ content: [] });
  }
}

/**
 * Constants, not a computed balance; accountingReady tells a client so.
 */
const showWallet = () =>
  successResponse({
    available: 0,
    locked: 0,
    refunds: 0,
    credits: 0,
    lifetimeSpend: 0,
    lifetimeRevenueEst: 0,
    accountingReady: false,
  });

/** Ad accounting is not built yet, so these routes return 503 instead of taking money. */
const unavailable = (code: string, message: string) => () => {
  // Thrown per request, not while the route table is built: the outer call just fixes the code and
  // message. Guests get 401 before this runs.
  throw new HttpError(503, code, message);
};

export const handleAdsRoutes = defineMemberRoutes(
  '/api/ads',
  [
    ['GET', '/content', listContent, 'Authentication required to access content.'],
    ['GET', '/wallet', showWallet],
    [
      'POST',
      '/wallet/fund',
      unavailable(
        'ADVERT_WALLET_LEDGER_UNAVAILABLE',
        'Advert Wallet funding is temporarily unavailable while secure accounting is completed. Your Main Wallet has not been charged.',
      ),
    ],
    [
      'POST',
      '/campaigns',
      unavailable(
        'AD_CAMPAIGNS_UNAVAILABLE',
        'Ad campaign creation is temporarily unavailable while secure budget reservation and delivery accounting are completed. No funds have been deducted.',
      ),
    ],
  ],
  {
    trailingSlash: true,
    notFound: ({ request, url }) => `Method ${request.method.toUpperCase()} on ${url.pathname} not supported`,
    publicNotFound: true,
    allowDevelopmentUser: true,
  },
);
