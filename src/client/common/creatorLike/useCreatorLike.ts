import { useEffect, useState } from 'react';
import {
  type CreatorInteractionSettings,
  creatorInteractionUpdated,
  DEFAULT_INTERACTION,
  getForCreator,
} from '#/services/creatorIdentities.ts';
import { useSignal } from '#/services/lib/index.ts';

export type CreatorIdentity = CreatorInteractionSettings;

/** Loads a creator's Custom Like settings. `identity` is undefined until they arrive. Call `refresh` when the post scrolls into view. */
export function useCreatorLike(creatorId: string | undefined, isOwn = false) {
  const id = (creatorId ?? '').trim();
  const [loaded, setLoaded] = useState<{ id: string; identity: CreatorIdentity }>();

  useEffect(() => {
    if (!id) return;
    let isCurrent = true;
    getForCreator(id, {}, isOwn).then((identity) => isCurrent && setLoaded({ id, identity }));
    return () => {
      isCurrent = false;
    };
  }, [id, isOwn]);
  useSignal(creatorInteractionUpdated, (update) => {
    if (id && update?.settings && update.userId?.trim() === id) setLoaded({ id, identity: update.settings });
  });

  return {
    identity: id ? (loaded?.id === id ? loaded.identity : undefined) : DEFAULT_INTERACTION,
    refresh: async () => {
      if (!id) return;
      const identity = await getForCreator(id, { refreshWhenVisible: true }, isOwn);
      setLoaded((current) => (current?.id === id && current.identity !== identity ? { id, identity } : current));
    },
  };
}
