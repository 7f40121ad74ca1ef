/** A conversation as the inbox and the chat screen hold it, whether it came from the server or exists only on this device. */
export interface ChatDialogue {
  id: string;
  name: string;
  avatar: string;
  username?: string;
  videoAvatarUrl?: string;
  isVerified?: boolean;
  /** Formatted for display. */
  time?: string;
  /** When a server conversation was last active. */
  lastActiveAt?: number;
  previewText?: string;
  /** An emoji before the preview. */
  prefixIcon?: string;
  unreadCount?: number;
  activeNow?: boolean;
  roleBadge?: string;
  /** CSS classes of the badge. */
  roleBadgeColor?: string;
  /** Set if the row represents a server conversation. */
  backendConversationId?: string;
  backendRecipientId?: string;
  isRequest?: boolean;
  rejected?: boolean;
  isStore?: boolean;
  followers?: string;
  profession?: string;
  location?: string;
  rating?: string;
  responseTime?: string;
  note?: string;
  mutuals?: string;
  /** Supporter figures, formatted for display. */
  lifetimeSupport?: string;
  orders?: number;
  followerSince?: string;
  engagement?: number;
}

export const unreadOf = ({ unreadCount }: ChatDialogue): number => Math.max(0, unreadCount ?? 0);
