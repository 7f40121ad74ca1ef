// What a file name or URL says about its contents. The exact types are in `mediaTypes.ts`, which the first screen does without.

export const VIDEO_NAME =
  /\.(?:mp4|m4v|mov|webm|mkv|avi|3gp|3g2|ogv|ts|mts|m2ts|wmv|flv|f4v|mpe?g|vob|asf|divx|rm|rmvb|hevc|h26[45]|mxf)(?=[?#]|$)/i;
export const IMAGE_NAME = /\.(?:jpe?g|png|webp|gif|avif|hei[cf]|bmp|tiff?)(?=[?#]|$)/i;
export const AUDIO_NAME = /\.(?:mp3|m4a|wav|ogg|aac|flac|opus)(?=[?#]|$)/i;
