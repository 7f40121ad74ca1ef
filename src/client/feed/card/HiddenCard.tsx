import { Ban, EyeOff, VolumeX } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { Button } from '#/client/kit/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { useRelationships } from '#/services/state/relationshipStore.ts';
import type { HiddenState } from './cardState.ts';
import { relationshipTarget } from './labels.ts';

interface HiddenCardProps {
  postId: string;
  creator: CreatorProfile;
  state: HiddenState;
  onShow(): void;
}

const SIGNS = { notInterested: EyeOff, muted: VolumeX, blocked: Ban };
const ID_ENDINGS = { notInterested: 'not-interested', muted: 'muted', blocked: 'blocked' };

/** Stands in the place of a post that its reader did not want, with the way back. */
export function HiddenCard({ postId, creator, state, onShow }: HiddenCardProps) {
  const Sign = SIGNS[state];
  const { name } = creator;
  const texts = {
    notInterested: "Got it. We'll try to show you fewer posts like this.",
    muted: `We will not show you posts from ${name} again.`,
    blocked: `You have blocked ${name}. You will not see their posts again.`,
  };
  const { isMuted, isBlocked, unmute, unblock } = useRelationships();
  const author = relationshipTarget(creator);
  // Taken back here or on their profile, or refused by the server.
  const isOver = (state === 'muted' && !isMuted(author)) || (state === 'blocked' && !isBlocked(author));
  const show = useEffectEvent(onShow);
  useEffect(() => {
    if (isOver) show();
  }, [isOver]);
  const takeBack = () => {
    if (state === 'muted') unmute(author, name);
    else if (state === 'blocked') unblock(author, name);
    else onShow();
  };
  return (
    <div
      id={`post-card-${postId}-${ID_ENDINGS[state]}`}
      role="status"
      className="mx-4 my-3 flex items-center gap-3 rounded-media bg-card py-3 pr-3 pl-4 text-sm text-soft transition duration-200 starting:scale-98 starting:opacity-0"
    >
      <Sign aria-hidden size={20} className="shrink-0 text-muted" />
      <p className="min-w-0 flex-1">{texts[state]}</p>
      <Button size="small" variant="quiet" onClick={takeBack}>
        {state === 'blocked' ? 'Unblock' : 'Undo'}
      </Button>
    </div>
  );
}
