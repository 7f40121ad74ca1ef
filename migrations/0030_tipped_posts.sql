-- Every reel shows the tips of its author. Without this index the sum reads all posts of that author.
CREATE INDEX idx_posts_tipped ON posts (author_id, status, tipped_amount_kobo) WHERE tipped_amount_kobo <> 0;
