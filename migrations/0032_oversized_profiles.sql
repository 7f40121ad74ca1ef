-- Earlier versions of the host stored profile media of any size. A row above the database's limit of 2,000,000 bytes can be
-- neither read nor changed, so it fails every list that includes the user. This removes its inline media and keeps its URLs.
UPDATE users SET
  banner_url = IIF(octet_length(banner_url) > 2048, NULL, banner_url),
  header_video_url = IIF(octet_length(header_video_url) > 2048, NULL, header_video_url),
  audio_intro_url = IIF(octet_length(audio_intro_url) > 2048, NULL, audio_intro_url)
WHERE COALESCE(octet_length(avatar_url), 0) + COALESCE(octet_length(banner_url), 0) + COALESCE(octet_length(header_video_url), 0)
  + COALESCE(octet_length(audio_intro_url), 0) > 1990000;
