import type { ChatMessage } from '../../chatMessage.ts';

export interface GalleryItem {
  id: string;
  type: 'image' | 'video' | 'audio';
  title: string;
  url: string;
  fileType: string;
  duration: string;
  date: string;
}

/** View-once media is left out on purpose: it must not be reachable a second time. */
const TYPES: Partial<Record<string, GalleryItem['type']>> = {
  image: 'image',
  gif: 'image',
  sticker: 'image',
  video: 'video',
  audio: 'audio',
};

const LABELS = {
  image: { title: 'Image', fileType: 'FILE' },
  video: { title: 'Video', fileType: 'VIDEO' },
  audio: { title: 'Voice note', fileType: 'AUDIO' },
};

/** The media of a thread, in message order. */
export function galleryItemsOf(messages: readonly ChatMessage[]): GalleryItem[] {
  return messages.flatMap((message) => {
    const type = TYPES[message.type ?? 'text'];
    const url = message.url || message.imageUrl || message.videoUrl || message.audioUrl;
    if (!type || !url || message.deletedAt) return [];
    const { title, fileType } = LABELS[type];
    return {
      id: String(message.id),
      type,
      url,
      title: message.text || title,
      fileType,
      duration: message.duration ?? '',
      date: message.time,
    };
  });
}
