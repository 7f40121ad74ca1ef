import { createContext, useContext } from 'react';
import type { CreatorProfile, FeedPost, PostComment, ReelItem } from '#/services/records.ts';
import type { AddToast } from '../types.ts';

export type CommentedPost = FeedPost | ReelItem;

export interface CommentsDrawerProps {
  post: CommentedPost;
  /** Nobody tips themselves. */
  viewerUserId?: string;
  onClose(): void;
  onAddToast: AddToast;
  onTipClick(creator: CreatorProfile, post: CommentedPost, commentId: string): void;
  /** The comment to begin at. */
  highlightedCommentId?: string;
  /** Without one of these two, comments cannot be passed on. */
  onRepostComment?(comment: PostComment, post: CommentedPost): void;
  onQuoteComment?(comment: PostComment, post: CommentedPost, text: string, mediaUrl?: string, mediaType?: string): void;
  /** A part of the page around it and no sheet. */
  inline?: boolean;
}

/** What a comment opens over the drawer. */
export type CommentSheetName = 'pin' | 'repost' | 'quote' | 'edit' | 'delete' | 'report';

export interface OpenedMedia {
  url: string;
  type: 'image' | 'video';
  poster?: string;
}

/** What every comment of the open drawer shares. */
export interface Drawer {
  post: CommentedPost;
  viewerUserId: string;
  canPin: boolean;
  canRepost: boolean;
  /** Holders of a Comment Creator plan among the writers. */
  commentCreatorIds: ReadonlySet<string>;
  /** Ids of the comments whose replies are shown. */
  expandedReplies: ReadonlySet<string>;
  highlightedId: string | undefined;
  repliedId: string | undefined;
  onAddToast: AddToast;
  fold(commentId: string, isFolded: boolean): void;
  startReply(comment: PostComment): void;
  saveLike(commentId: string, liked: boolean): Promise<unknown>;
  openTipForComment(comment: PostComment): void;
  openSheet(name: CommentSheetName, comment: PostComment): void;
  openMedia(media: OpenedMedia): void;
}

const DrawerContext = createContext<Drawer | undefined>(undefined);

export const DrawerProvider = DrawerContext.Provider;

export function useDrawer(): Drawer {
  const drawer = useContext(DrawerContext);
  if (!drawer) throw new Error('A comment stands in a drawer only.');
  return drawer;
}

/** Comments of the server. Others were made on this device. */
export const isSaved = ({ id }: Pick<PostComment, 'id'>): boolean => id.startsWith('cmt_');
