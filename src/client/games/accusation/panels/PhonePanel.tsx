/*
 * Shows the in-game social feed with the public's trust above it and a button to answer the
 * rumours. The feed isn't stored anywhere: which posts appear follows from the progress at each
 * render, so new evidence or a verdict adds its post by itself. The button sends `postRebuttal`
 * through `run`, and a changed sentiment comes back in `state`.
 */
import { Flame, Landmark } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button, Dialog } from '#/client/kit/index.ts';
import { type Action, close } from '../rules/actions.ts';
import { isVindicated, NEEDED_FOR_REBUTTAL } from '../rules/evidence.ts';
import { postRebuttal } from '../rules/investigation.ts';
import type { AccusationState } from '../state.ts';

interface PhonePanelProps {
  open: boolean;
  /**
   * Three things are read from it: the sentiment, the number of evidence ids, and whether the
   * player is vindicated.
   */
  state: AccusationState;
  run(action: Action): void;
}

/**
 * The button doesn't depend on the evidence, so `postRebuttal` has to cope with any progress. The
 * first post is always there. The second needs at least `NEEDED_FOR_REBUTTAL` pieces, that number
 * included.
 */
export function PhonePanel({ open, state, run }: PhonePanelProps) {
  return (
    <Dialog
      open={open}
      onClose={() => run(close)}
      title="VavezOvo · Live"
      closeLabel="Close"
      eyebrow={<span aria-hidden className="mx-auto -mt-3 mb-4 block h-5 w-24 shrink-0 rounded-full bg-black ring-1 ring-hairline" />}
      header={<Sentiment percent={state.socialSentiment} />}
      footer={
        <Button variant="accent" fullWidth onClick={() => run(postRebuttal)}>
          Post Fact Rebuttal
        </Button>
      }
    >
      <ul className="flex flex-col gap-2.5">
        <Post
          author="Eko Trend Watch"
          age="1h ago"
          avatar={<Badge icon={<Flame aria-hidden size={18} />} className="bg-red/18 text-red-soft" />}
        >
          BREAKING: creator Tola Adebanwo has VANISHED with the Sound Yard escrow money! We have screenshots! We have a cousin’s neighbour!
          We are not taking questions! <span className="text-amber">#WhereIsTola #EscrowGate</span>
          <span className="mt-2 flex gap-4 text-xs text-muted tabular-nums">
            <span>24.8K Likes</span>
            <span>8.4K Reposts</span>
          </span>
        </Post>
        {state.evidenceCollected.length >= NEEDED_FOR_REBUTTAL && (
          <Post
            author="Ronke Alade"
            age="12m ago"
            avatar={<img src="/games/strategist.jpg" alt="" className="size-9 shrink-0 rounded-full" />}
          >
            Please don’t believe fabricated rumours about Tola. A legal filing is under way, with receipts. Actual receipts. One of them is
            for coffee.
          </Post>
        )}
        {isVindicated(state) && (
          <Post
            author="OFFICIAL TRIBUNAL BULLETIN"
            age="Just now"
            avatar={<Badge icon={<Landmark aria-hidden size={18} />} className="bg-green/15 text-green" />}
          >
            The tribunal has cleared Tola Adebanwo of all allegations and orders a full public retraction.
          </Post>
        )}
      </ul>
    </Dialog>
  );
}

/**
 * The gradient spans the full width and is clipped from the right: 30 percent gives an inset of
 * 70%, which leaves the red end visible. Setting the width instead would squeeze all three colours
 * into any bar, however short. Expects 0 to 100; `shift` keeps the upper limit. The bar is hidden
 * from screen readers, which get the `progress` element.
 */
const Sentiment = ({ percent }: { percent: number }) => (
  <div>
    <p className="flex justify-between text-sm font-bold">
      <span>Public Trust Sentiment:</span>
      <span className="text-white tabular-nums">{percent}%</span>
    </p>
    <progress aria-label="Public trust" value={percent} max={100} className="sr-only" />
    <div aria-hidden className="mt-2 h-2 rounded-full bg-raised">
      <div
        className="h-full rounded-full bg-linear-to-r from-red via-amber to-green"
        style={{ clipPath: `inset(0 ${100 - percent}% 0 0 round 9px)` }}
      />
    </div>
  </div>
);

/**
 * Has the size of the photo avatar, so that the texts of all posts line up.
 */
const Badge = ({ icon, className }: { icon: ReactNode; className: string }) => (
  <span className={`grid size-9 shrink-0 place-items-center rounded-full ${className}`}>{icon}</span>
);

interface PostProps {
  author: string;
  age: string;
  /**
   * Brings its own size and must not shrink, because `Post` puts it straight into the flex row.
   */
  avatar: ReactNode;
  children: ReactNode;
}

/**
 * Without `min-w-0` the text column couldn't become narrower than its longest word and would push
 * out of the card.
 */
const Post = ({ author, age, avatar, children }: PostProps) => (
  <li className="flex gap-3 rounded-card bg-ground p-3">
    {avatar}
    <div className="min-w-0 text-sm">
      <p className="flex flex-wrap items-baseline gap-x-2">
        <span className="font-bold text-white">{author}</span>
        <span className="text-xs text-muted">{age}</span>
      </p>
      <div className="mt-0.5">{children}</div>
    </div>
  </li>
);
