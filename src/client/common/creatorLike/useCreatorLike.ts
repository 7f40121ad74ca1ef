import { useEffect, useState } from 'react';
import {
  type CreatorInteractionSettings,
  creatorInteractionService,
  creatorInteractionUpdated,
  DEFAULT_INTERACTION,
} from '#/services/creatorInteractionService.ts';
import { useSignal } from '#/services/lib/index.ts';

export type CreatorIdentity = CreatorInteractionSettings;

/**
 * What stands in place of the heart on a creator's posts. The identity is undefined until it is known; `refresh` asks
 * again and belongs to the moment in which the post comes into view.
 */
export function useCreatorLike(creatorId: string | undefined, isOwn = false) {
  const id = (creatorId ?? '').trim();
  const [known, setKnown] = useState<{ id: string; identity: CreatorIdentity }>();

  useEffect(() => {
    if (!id) return;
    let isCurrent = true;
    creatorInteractionService.getForCreator(id, {}, isOwn).then((identity) => isCurrent && setKnown({ id, identity }));
    return () => {
      isCurrent = false;
    };
  }, [id, isOwn]);
  useSignal(creatorInteractionUpdated, (update) => {
    if (id && update?.settings && update.userId?.trim() === id) setKnown({ id, identity: update.settings });
  });

  return {
    identity: id ? (known?.id === id ? known.identity : undefined) : DEFAULT_INTERACTION,
    refresh: async () => {
      if (!id) return;
      const identity = await creatorInteractionService.getForCreator(id, { refreshWhenVisible: true }, isOwn);
      setKnown((now) => (now?.id === id && now.identity !== identity ? { id, identity } : now));
    },
  };
}
