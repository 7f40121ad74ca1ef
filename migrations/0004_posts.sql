CREATE TABLE IF NOT EXISTS posts (
  id TEXT PRIMARY KEY NOT NULL,                       -- "post_", "reel_" or "status_" and letters, digits, "_", "-"
  author_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  post_type TEXT NOT NULL DEFAULT 'feed',             -- feed, status, reel; quote and repost are read but never written
  caption TEXT,
  media_urls_json TEXT NOT NULL DEFAULT '[]',
  poster_url TEXT,
  aspect_ratio REAL NOT NULL DEFAULT 0.5625,
  video_width INTEGER, video_height INTEGER,
  duration_seconds REAL,
  media_type TEXT NOT NULL DEFAULT 'image',           -- image, video, carousel
  category_primary TEXT NOT NULL DEFAULT 'General',
  category_secondary TEXT,
  categories_json TEXT NOT NULL DEFAULT '[]',
  location TEXT,
  poll_json TEXT,
  tagged_users_json TEXT,
  series_info_json TEXT,
  music_title TEXT NOT NULL DEFAULT 'Original Sound',
  audio_track_json TEXT,
  allow_sound_reuse INTEGER NOT NULL DEFAULT 0,
  is_ecommerce INTEGER NOT NULL DEFAULT 0,
  ecommerce_price_kobo INTEGER NOT NULL DEFAULT 0,
  tipped_amount_kobo INTEGER NOT NULL DEFAULT 0,      -- returned by the API, never written
  parent_post_id TEXT,                                -- returned by the API, never written
  likes_count INTEGER NOT NULL DEFAULT 0,
  comments_count INTEGER NOT NULL DEFAULT 0,
  shares_count INTEGER NOT NULL DEFAULT 0,
  views_count INTEGER NOT NULL DEFAULT 0,
  reposts_count INTEGER NOT NULL DEFAULT 0,           -- returned by the API, never written
  status TEXT NOT NULL DEFAULT 'published',           -- published, deleted
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  -- The feed that lists the post. PRAGMA table_info omits generated
  -- columns, so publishing never tries to write this one.
  surface TEXT GENERATED ALWAYS AS (CASE
    WHEN post_type = 'reel' OR (substr(id, 1, 5) = 'reel_' AND media_type = 'video') THEN 'reel'
    WHEN post_type IN ('feed', 'status', 'quote', 'repost') THEN 'home' END) VIRTUAL
  -- `creator_id` and `media_urls` exist only in legacy databases.
);
CREATE INDEX IF NOT EXISTS idx_posts_feed ON posts (surface, status, created_at DESC, id DESC);
CREATE INDEX IF NOT EXISTS idx_posts_author ON posts (author_id, status, created_at DESC, id DESC, surface, tipped_amount_kobo);
CREATE INDEX IF NOT EXISTS idx_posts_reel_category ON posts (category_primary, created_at DESC, id DESC)
  WHERE surface = 'reel' AND status = 'published';
CREATE INDEX IF NOT EXISTS idx_posts_reel_category2 ON posts (category_secondary, created_at DESC, id DESC)
  WHERE surface = 'reel' AND status = 'published' AND category_secondary IS NOT NULL;

CREATE TABLE IF NOT EXISTS post_likes (
  post_id TEXT NOT NULL REFERENCES posts(id) ON DELETE CASCADE,
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  created_at INTEGER NOT NULL,
  PRIMARY KEY (post_id, user_id)                      -- legacy databases also have a `viewer_key` column
);
CREATE INDEX IF NOT EXISTS idx_post_likes_user ON post_likes (user_id, created_at DESC);

CREATE TABLE IF NOT EXISTS post_bookmarks (
  post_id TEXT NOT NULL REFERENCES posts(id) ON DELETE CASCADE,
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  created_at INTEGER NOT NULL,
  PRIMARY KEY (post_id, user_id)
);
CREATE INDEX IF NOT EXISTS idx_post_bookmarks_user ON post_bookmarks (user_id, created_at DESC);

CREATE TABLE IF NOT EXISTS user_saved_sounds (
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  post_id TEXT NOT NULL REFERENCES posts(id) ON DELETE CASCADE,
  created_at INTEGER NOT NULL,
  PRIMARY KEY (user_id, post_id)
);

CREATE TABLE IF NOT EXISTS post_comments (
  id TEXT PRIMARY KEY,                                -- "cmt_" and 32 hex digits
  post_id TEXT NOT NULL REFERENCES posts(id) ON DELETE CASCADE,
  author_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  parent_id TEXT,
  body TEXT NOT NULL,
  status TEXT NOT NULL DEFAULT 'published',
  created_at INTEGER NOT NULL,
  audio_url TEXT, audio_duration TEXT, media_url TEXT, media_type TEXT
);
CREATE INDEX IF NOT EXISTS idx_post_comments_post_created ON post_comments (post_id, status, created_at DESC);
CREATE INDEX IF NOT EXISTS idx_post_comments_author ON post_comments (author_id, status, created_at DESC);

CREATE TABLE IF NOT EXISTS post_comment_likes (
  comment_id TEXT NOT NULL REFERENCES post_comments(id) ON DELETE CASCADE,
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  created_at INTEGER NOT NULL,
  PRIMARY KEY (comment_id, user_id)
);

CREATE TABLE IF NOT EXISTS post_views (
  post_id TEXT NOT NULL REFERENCES posts(id) ON DELETE CASCADE,
  user_id TEXT REFERENCES users(id) ON DELETE CASCADE,
  viewer_key TEXT NOT NULL,                           -- "user:" + user id, or "guest:" + view session id
  created_at INTEGER NOT NULL,
  PRIMARY KEY (post_id, viewer_key)
);

CREATE TABLE IF NOT EXISTS post_poll_votes (
  post_id TEXT NOT NULL REFERENCES posts(id) ON DELETE CASCADE,
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  option_index INTEGER NOT NULL,
  created_at INTEGER NOT NULL,
  PRIMARY KEY (post_id, user_id)
);
CREATE INDEX IF NOT EXISTS idx_post_poll_votes_option ON post_poll_votes (post_id, option_index);  -- vote counts

CREATE TABLE IF NOT EXISTS behavior_events (
  id TEXT PRIMARY KEY,                                -- "beh_" and 32 hex digits
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  event_type TEXT NOT NULL,
  entity_id TEXT, creator_id TEXT, category TEXT,
  duration_ms INTEGER NOT NULL DEFAULT 0,
  value REAL NOT NULL DEFAULT 1,
  metadata_json TEXT,
  created_at INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_behavior_user_created ON behavior_events (user_id, created_at DESC);
CREATE INDEX IF NOT EXISTS idx_behavior_user_category ON behavior_events (user_id, category, created_at DESC);
CREATE INDEX IF NOT EXISTS idx_behavior_user_creator ON behavior_events (user_id, creator_id, created_at DESC, value); -- includes `value` to cover the 90-day sum
CREATE INDEX IF NOT EXISTS idx_behavior_hidden ON behavior_events (user_id, entity_id, created_at)
  WHERE event_type IN ('feed_not_interested', 'reel_hide');                   -- hidden-item filter

CREATE TABLE IF NOT EXISTS user_interest_profiles (
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  dimension TEXT NOT NULL,
  score REAL NOT NULL DEFAULT 0,
  confidence REAL NOT NULL DEFAULT 0,
  updated_at INTEGER NOT NULL,
  PRIMARY KEY (user_id, dimension)
);
CREATE INDEX IF NOT EXISTS idx_interest_profile_user_score ON user_interest_profiles (user_id, score DESC);
