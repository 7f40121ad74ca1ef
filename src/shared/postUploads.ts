// How clients and the server store the media of posts and comments.

export const PART_SIZE = 5 * 1024 * 1024;
export const MAX_PARTS = 60;

/** The poster's index. The post's items have the ones below. */
export const POSTER_INDEX = 10;

export const isMediaIndex = (index: number): boolean => Number.isInteger(index) && index >= 0 && index <= POSTER_INDEX;

/** The name of a video's 480p rendition: the server finds it under no other. */
export const renditionName = (videoName: string): string => videoName.replace(/\.[^.]*$/, '-480.mp4');

/** The extension of a comment's voice note. Recorders declare some types under several names, such as "audio/x-wav". */
export function voiceExtension(type: string): string {
  const extensions = { ogg: 'ogg', mp4: 'm4a', mpeg: 'mp3', wav: 'wav' };
  return Object.entries(extensions).find(([format]) => type.includes(format))?.[1] ?? 'webm';
}
