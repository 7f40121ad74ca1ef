ALTER TABLE post_comments ADD COLUMN poster_url TEXT;   -- a frame of the comment's video
