export interface LikeState {
  liked: boolean;
  count: number;
}

export interface LikeSwitchOptions {
  /** Gives the count that the server has come to, where it told one. */
  send(liked: boolean): Promise<number | undefined>;
  /** Draws the like, ahead of the server and again when it refused. */
  show(state: LikeState): void;
  onSaved?(liked: boolean): void;
  onFailed?(error: unknown): void;
}

/**
 * A like that shows at once. One request is under way at a time; presses in the meantime only change the wish, which is
 * sent next if it still differs. A refusal brings back what the server holds.
 */
export function createLikeSwitch(start: LikeState, options: () => LikeSwitchOptions) {
  let held = start;
  let wish = start.liked;
  let isBusy = false;

  const shown = (): LikeState => ({ liked: wish, count: Math.max(0, held.count + Number(wish) - Number(held.liked)) });

  async function settle(): Promise<void> {
    isBusy = true;
    while (wish !== held.liked) {
      const sent = wish;
      try {
        const count = await options().send(sent);
        held = { liked: sent, count: count ?? Math.max(0, held.count + (sent ? 1 : -1)) };
      } catch (error) {
        const isStillWished = wish === sent;
        wish = held.liked;
        options().show(held);
        if (isStillWished) options().onFailed?.(error);
        break;
      }
      options().show(shown());
      if (wish === sent) options().onSaved?.(sent);
    }
    isBusy = false;
  }

  return {
    set(liked: boolean): void {
      wish = liked;
      options().show(shown());
      if (!isBusy) settle();
    },
    /** Takes over what another part of the app knows, unless a wish is on its way. */
    adopt(liked: boolean, count: number): void {
      if (isBusy || liked === held.liked) return;
      held = { liked, count };
      wish = liked;
      options().show(held);
    },
  };
}
