// The banners that stay while the user keeps browsing: of uploads and exports, and of reposts and quotes, which are never uploaded.
import { createStore } from '../lib/index.ts';

export interface FeedNotice {
  message: string;
  type: 'upload' | 'repost' | 'quote';
  /** Image URLs. */
  avatars: string[];
  /** The post that a tap opens. */
  targetPostId?: string;
  /** Runs on tap instead of opening the post. */
  onView?(): void;
}

export interface UploadCard {
  id: string;
  type: 'post' | 'reels' | 'status';
  mediaUrl: string;
  caption: string;
  posterUrl?: string;
}

export interface ExportState {
  isExporting: boolean;
  /** 0 to 100. */
  progress: number;
  stageMessage: string;
  isError: boolean;
  media: 'video' | 'picture';
}

export const NO_EXPORT: ExportState = { isExporting: false, progress: 0, stageMessage: '', isError: false, media: 'video' };

interface PublishingState {
  upload: UploadCard | null;
  /** 0 to 100. */
  uploadProgress: number;
  /** Confirms an upload. */
  uploadStatus: string;
  /** Why the last upload failed. The wizard, which returns with the draft, shows it. */
  uploadError: string;
  feedNotice: FeedNotice | null;
  export: ExportState;
}

export const publishing = createStore<PublishingState>({
  upload: null,
  uploadProgress: 0,
  uploadStatus: '',
  uploadError: '',
  feedNotice: null,
  export: NO_EXPORT,
});

const NOTICE_MS = 4000;

let noticeTimer: ReturnType<typeof setTimeout> | undefined;
let statusTimer: ReturnType<typeof setTimeout> | undefined;

/** Hides automatically. */
export function showFeedNotice(feedNotice: FeedNotice): void {
  clearTimeout(noticeTimer);
  publishing.set({ feedNotice });
  noticeTimer = setTimeout(closeFeedNotice, NOTICE_MS);
}

export function closeFeedNotice(): void {
  clearTimeout(noticeTimer);
  publishing.set({ feedNotice: null });
}

/** Hides automatically. */
export function showUploadStatus(uploadStatus: string): void {
  clearTimeout(statusTimer);
  publishing.set({ uploadStatus });
  statusTimer = setTimeout(closeUploadStatus, NOTICE_MS);
}

export function closeUploadStatus(): void {
  clearTimeout(statusTimer);
  publishing.set({ uploadStatus: '' });
}

export const beginUpload = (upload: UploadCard): void => publishing.set({ upload, uploadProgress: 0, uploadError: '' });
export const setUploadProgress = (uploadProgress: number): void => publishing.set({ uploadProgress });

/** Removes the card, unless a later upload has replaced it. */
export function endUpload(id: string): void {
  if (publishing.get().upload?.id === id) publishing.set({ upload: null, uploadProgress: 0 });
}
