import { StaleResponse } from '#/services/accountScope.ts';

export interface LikeState {
  liked: boolean;
  count: number;
}

export interface LikeSwitchOptions {
  /** Resolves to the server's count, if the response has one. */
  send(liked: boolean): Promise<number | undefined>;
  /** Receives the state to render: first the optimistic one, then the confirmed or rolled-back one. */
  show(state: LikeState): void;
  onSaved?(liked: boolean): void;
  onFailed?(error: unknown): void;
}

/**
 * An optimistic like with one request in flight at a time. Further clicks only change the wanted state, which is sent next
 * if it still differs from the saved one. A failure rolls back to the saved state.
 */
export function createLikeSwitch(initial: LikeState, options: () => LikeSwitchOptions) {
  let saved = initial;
  let wanted = initial.liked;
  let isSending = false;
  /** The store's state, if it changed during the request. Used only if the request fails. */
  let deferred: LikeState | undefined;

  const optimistic = (): LikeState => ({ liked: wanted, count: Math.max(0, saved.count + Number(wanted) - Number(saved.liked)) });

  async function sync(): Promise<void> {
    isSending = true;
    while (wanted !== saved.liked) {
      const sent = wanted;
      deferred = undefined;
      try {
        const count = await options().send(sent);
        saved = { liked: sent, count: count ?? Math.max(0, saved.count + (sent ? 1 : -1)) };
      } catch (error) {
        const isStillWanted = wanted === sent;
        saved = deferred ?? saved;
        wanted = saved.liked;
        options().show(saved);
        if (isStillWanted && !(error instanceof StaleResponse)) options().onFailed?.(error);
        break;
      }
      options().show(optimistic());
      if (wanted === sent) options().onSaved?.(sent);
    }
    isSending = false;
  }

  return {
    set(liked: boolean): void {
      wanted = liked;
      options().show(optimistic());
      if (!isSending) sync();
    },
    /** Takes over the store's state, for example after a refresh. A like in flight stays visible. */
    adopt(liked: boolean, count: number): void {
      if (isSending) deferred = { liked, count };
      else if (liked !== saved.liked || count !== saved.count) {
        saved = { liked, count };
        wanted = liked;
        options().show(saved);
      }
    },
  };
}
