import { Ban, EyeOff, VolumeX } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { Button } from '#/client/kit/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { useRelationships } from '#/services/state/relationshipStore.ts';
import type { HiddenState } from './cardState.ts';
import { forgetUnwanted, useCanUndoUnwanted } from './unwantedPosts.ts';

interface HiddenCardProps {
  postId: string;
  creator: CreatorProfile;
  state: HiddenState;
  onShow(): void;
}

const ICONS = { notInterested: EyeOff, muted: VolumeX, blocked: Ban };
const ID_SUFFIXES = { notInterested: 'not-interested', muted: 'muted', blocked: 'blocked' };

/** Replaces a card that the user hid, and offers to undo that. */
export default function HiddenCard({ postId, creator, state, onShow }: HiddenCardProps) {
  const StateIcon = ICONS[state];
  const { name } = creator;
  const texts = {
    notInterested: "Got it. We'll try to show you fewer posts like this.",
    muted: `We will not show you posts from ${name} again.`,
    blocked: `You have blocked ${name}. You will not see their posts again.`,
  };
  const { isMuted, isBlocked, unmute, unblock } = useRelationships();
  const author = relationshipTarget(creator);
  // The mute or block was undone, here or on the profile, or the server rejected it.
  const isUndone = (state === 'muted' && !isMuted(author)) || (state === 'blocked' && !isBlocked(author));
  const show = useEffectEvent(onShow);
  useEffect(() => {
    if (isUndone) show();
  }, [isUndone]);
  const undo = () => {
    if (state === 'muted') unmute(author, name);
    else if (state === 'blocked') unblock(author, name);
    else {
      forgetUnwanted(postId);
      onShow();
    }
  };
  const canUndo = useCanUndoUnwanted(postId) || state !== 'notInterested';
  return (
    <div
      id={`post-card-${postId}-${ID_SUFFIXES[state]}`}
      role="status"
      className="mx-4 my-3 flex items-center gap-3 rounded-media bg-card py-3 pr-3 pl-4 text-sm text-soft transition duration-200 starting:scale-98 starting:opacity-0"
    >
      <StateIcon aria-hidden size={20} className="shrink-0 text-muted" />
      <p className="min-w-0 flex-1">{texts[state]}</p>
      {canUndo && (
        <Button size="small" variant="quiet" onClick={undo}>
          {state === 'blocked' ? 'Unblock' : 'Undo'}
        </Button>
      )}
    </div>
  );
}
