import { createContext, useContext } from 'react';
import type { PostComment } from '#/services/records.ts';
import type { OpenedPost } from '#/services/state/overlays.ts';

/** The sheets and dialogs that a comment can open. */
export type CommentSheetName = 'pin' | 'repost' | 'quote' | 'edit' | 'delete' | 'report';

export interface OpenedMedia {
  url: string;
  type: 'image' | 'video';
  poster?: string;
}

/** The context that all comments in the drawer share. */
export interface Drawer {
  post: OpenedPost;
  canPin: boolean;
  /** Ids of the authors who have a Comment Creator plan. */
  commentCreatorIds: ReadonlySet<string>;
  /** Ids of the comments whose replies are shown. */
  expandedReplies: ReadonlySet<string>;
  highlightedId: string | undefined;
  replyTargetId: string | undefined;
  setExpanded(commentId: string, isExpanded: boolean): void;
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
  if (!drawer) throw new Error('useDrawer must be used inside CommentsDrawer.');
  return drawer;
}

/** False for comments that exist only on this device. */
export const isSaved = ({ id }: Pick<PostComment, 'id'>): boolean => id.startsWith('cmt_');
