/*
 * Builds the entries of a post's menu and opens it at once. The owner gets edit and delete, or a
 * single removal entry for a local post; everyone else gets the relationship and report entries.
 * Entries that need a further dialog ask the parent for a sheet, and those that hide the card
 * report which hidden state to show.
 */
import { Ban, EyeOff, Flag, Pencil, Trash2, UserMinus, UserPlus, VolumeX } from 'lucide-react';
import { type ReactElement, useState } from 'react';
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { Menu } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { isLocalPost } from '#/services/blankPost.ts';
import { notify } from '#/services/lib/index.ts';
import type { CreatorProfile, FeedPost } from '#/services/records.ts';
import { keepCard, removePost } from '#/services/state/homeFeed.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { useRelationships } from '#/services/state/relationshipStore.ts';
import type { CardSheet, HiddenState } from './cardState.ts';
import { cardHandle } from './labels.ts';
import { markUnwanted } from './unwantedPosts.ts';

export interface CardMenuProps {
  post: FeedPost;
  creator: CreatorProfile;
  trigger: ReactElement;
  onOpenSheet(sheet: CardSheet): void;
  onHide(state: HiddenState): void;
}

/** Edit and delete for the owner; follow, hide, mute, block and report for everyone else. */
export default function CardMenu({ post, creator, trigger, onOpenSheet, onHide }: CardMenuProps) {
  // Decided once when the menu mounts, so the entries cannot switch while it is open. The check
  // for an empty id keeps a visitor without an account from matching a post whose creator id is
  // empty too.
  const [isOwner] = useState(() => currentUserId() !== '' && currentUserId() === post.creator.id);
  const { isFollowing, toggleFollow, mute, block } = useRelationships();
  const target = relationshipTarget(post.creator);
  const isFollowed = isFollowing(target);

  // The server has nothing to edit or delete for a repost or a quote.
  const ownerItems = isLocalPost(post.id)
    ? [{ label: 'Remove from feed', icon: Trash2, danger: true, onSelect: () => removePost(post.id) }]
    : [
        { label: 'Edit post', icon: Pencil, onSelect: () => onOpenSheet('edit') },
        { label: 'Delete post', icon: Trash2, danger: true, onSelect: () => onOpenSheet('delete') },
      ];
  const items = isOwner
    ? ownerItems
    : [
        {
          label: `${isFollowed ? 'Unfollow' : 'Follow'} ${cardHandle(creator)}`,
          icon: isFollowed ? UserMinus : UserPlus,
          // The menu does not wait for the follow request; void drops its result.
          onSelect: () => void toggleFollow(target, creator.name),
        },
        {
          label: 'Not interested',
          icon: EyeOff,
          onSelect() {
            markUnwanted(post);
            onHide('notInterested');
            notify("We'll show you fewer posts like this", 'success');
          },
        },
        {
          label: 'Mute post',
          icon: VolumeX,
          onSelect() {
            // Without an account nothing may change, so this comes before the card is kept, muted
            // or hidden.
            if (!requireAccount('Sign in to mute people.')) return;
            // The card is registered before the mute changes the relationships, and the parent
            // switches it to its muted state last.
            keepCard(post.id);
            mute(target, creator.name);
            onHide('muted');
          },
        },
        {
          label: 'Block',
          icon: Ban,
          onSelect() {
            // Same order as for muting: account check, keep the card, change the relationship,
            // then show the hidden state.
            if (!requireAccount('Sign in to block people.')) return;
            keepCard(post.id);
            block(target, creator.name);
            onHide('blocked');
          },
        },
        { label: 'Report', icon: Flag, danger: true, onSelect: () => onOpenSheet('report') },
      ];
  // The button mounts this component in response to a click, so the menu has to start open or a
  // second click would be needed.
  return <Menu defaultOpen trigger={trigger} items={items} />;
}
