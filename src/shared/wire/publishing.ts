// Wire types for uploading media and publishing posts.
import type { MediaKind, PostCreator, PostKind } from './posts.ts';

/** The response to a single-request upload or a completed multipart upload. */
export interface UploadedMedia {
  key: string;
  mediaUrl: string;
  mediaType: 'video' | 'image';
  /** The item's position in its post. */
  index: number;
}

export interface UploadedCommentMedia {
  key: string;
  mediaUrl: string;
  mediaType: 'gif' | 'video' | 'image' | 'audio';
}

/** The response to starting a multipart upload. Each part can be retried until it is stored. */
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

/** The response to a repeated publish request, which leaves the post unchanged. */
export interface AlreadyPublished {
  id: string;
  status: string;
  alreadyPublished: true;
}
