// Uploading media and publishing them, as the API takes and answers it.
import type { MediaKind, PostCreator, PostKind } from './posts.ts';

/** The answer of a single upload and of a finished one in parts. */
export interface UploadedMedia {
  key: string;
  mediaUrl: string;
  mediaType: 'video' | 'image';
  /** The item's place in its post. */
  index: number;
}

export interface UploadedCommentMedia {
  key: string;
  mediaUrl: string;
  mediaType: 'gif' | 'video' | 'image' | 'audio';
}

/** An upload in parts has begun: each part may be sent again until it is stored. */
export interface StartedUpload {
  key: string;
  uploadId: string;
  partSize: number;
  maxParts: number;
}

export interface StoredPart {
  partNumber: number;
  etag: string;
  receivedBytes: number;
}

export interface PublishedPost {
  id: string;
  postType: PostKind;
  status: 'published';
  mediaUrls: string[];
  mediaType: MediaKind;
  category: string;
  categories: string[];
  creator?: PostCreator;
}

/** The answer to a repeated publish: the post stands as it was. */
export interface AlreadyPublished {
  id: string;
  status: string;
  alreadyPublished: true;
}
