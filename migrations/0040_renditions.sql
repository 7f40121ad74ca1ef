-- The stored 480p renditions of a post's videos: a JSON object of object keys by media index. NULL until they are looked up.
ALTER TABLE posts ADD COLUMN renditions_json TEXT;
