/*
 * Shows a poll and lets a signed-in user vote once. On mount it asks for the current result, and a
 * vote brings back a new one. Both answers pass through the same normalising step, so the vote
 * list has one number per option. Percentages and leaders are derived from that list on each
 * render. The options can be pressed while the phase is 'open' and no choice is recorded, and the
 * results appear once there is one.
 */
import { Check } from 'lucide-react';
import { useEffect, useState } from 'react';
import { cx } from '#/client/kit/index.ts';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import { getPollResult, votePoll } from '#/services/postService.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import type { PollResult } from '#/shared/wire/comments.ts';
import type { PostPoll as Poll } from '#/shared/wire/posts.ts';

/** Pads or cuts the server's vote counts to the number of options. */
export function readPollResult({ votes, selectedOption }: Partial<PollResult>, options: number) {
  // Anything but an array counts as no votes. Below, missing or non-numeric entries and negative
  // ones become 0, so the sums and percentages stay valid.
  const counts = Array.isArray(votes) ? votes : [];
  return {
    votes: Array.from({ length: options }, (_, index) => Math.max(0, Number(counts[index]) || 0)),
    selected: Number.isInteger(selectedOption) ? (selectedOption as number) : null,
  };
}

/** Each option's rounded percentage, and whether it leads. Tied options all lead. */
export function pollShares(votes: number[]): { percent: number; isLeader: boolean }[] {
  const total = votes.reduce((sum, count) => sum + count, 0);
  // Without votes, 0 / 0 would give NaN, so each share is 0. Otherwise each is rounded by itself:
  // votes of 2 and 1 give 67 and 33.
  const percents = votes.map((count) => (total ? Math.round((count / total) * 100) : 0));
  // Compares the rounded percentages, so options that show the same number lead together: 101 and
  // 100 votes both show 50. The check on total keeps an empty poll from marking all its options as
  // leaders.
  return percents.map((percent) => ({ percent, isLeader: total > 0 && percent === Math.max(...percents) }));
}

interface PostPollProps {
  postId: string;
  poll: Poll;
}

/**
 * Options can be pressed in 'open' only, so a tap during loading or voting has no effect.
 */
type Phase = 'loading' | 'open' | 'voting';

/** A poll with one vote per user. Results are shown after voting. */
export function PostPoll({ postId, poll }: PostPollProps) {
  const { question, options } = poll;
  // Starts with a zero for each option and no choice, so the poll can be drawn before the server
  // answers.
  const [{ votes, selected }, setResult] = useState(() => readPollResult({}, options.length));
  const [phase, setPhase] = useState<Phase>('loading');
  const total = votes.reduce((sum, count) => sum + count, 0);
  const shares = pollShares(votes);

  useEffect(() => {
    // The cleanup sets this to false on unmount or when the post changes, so a late answer for the
    // old post is ignored.
    let isCurrent = true;
    setPhase('loading');
    // An empty answer leaves the zeros in place. The poll opens after a failure too, so the user
    // can still vote.
    getPollResult(postId)
      .then((result) => isCurrent && result && setResult(readPollResult(result, options.length)))
      .catch(() => isCurrent && notify('Poll results could not be loaded. Please try again.', 'error'))
      .finally(() => isCurrent && setPhase('open'));
    return () => {
      isCurrent = false;
    };
  }, [postId, options.length]);

  const vote = async (optionIndex: number) => {
    if (!requireAccount('Sign in to vote.')) return;
    // Disables all options until the answer arrives, so a second tap cannot send another vote.
    setPhase('voting');
    try {
      const result = readPollResult(await votePoll(postId, optionIndex), options.length);
      // If the answer does not name the choice, the tapped option is used, or the poll would still
      // look unvoted. The ?? keeps a choice of 0, which || would replace.
      setResult({ ...result, selected: result.selected ?? optionIndex });
      notify('Your vote has been recorded.', 'success');
    } catch (error) {
      notifyFailure(error, 'Your vote could not be recorded. Please try again.');
    }
    // Reached after success and failure alike. After a failure selected is still null, so the
    // options can be pressed again.
    setPhase('open');
  };

  // Compared with null because 0 is a valid choice, the first option.
  const isVoted = selected !== null;
  const footer = {
    loading: 'Loading poll…',
    voting: 'Recording your vote…',
    open: isVoted ? `Total votes: ${total} • Thanks for voting!` : 'Choose one option to vote',
  };
  return (
    <section aria-label="Poll" className="rounded-card bg-card p-3.5">
      <h3 dir="auto" className="font-bold text-white">
        {question || 'Creator Poll'}
      </h3>
      <div className="mt-2.5 flex flex-col gap-2">
        {options.map((option, index) => (
          <PollOption
            // biome-ignore lint/suspicious/noArrayIndexKey: options are never reordered, and two may have the same text
            key={index}
            text={option}
            votes={votes[index] ?? 0}
            {...(shares[index] ?? { percent: 0, isLeader: false })}
            isVoted={isVoted}
            isMine={selected === index}
            disabled={isVoted || phase !== 'open'}
            onVote={() => vote(index)}
          />
        ))}
      </div>
      {/* Not a live region, which would speak on every load. A toast confirms the user's own vote. */}
      <p className="mt-2.5 text-xs text-muted tabular-nums">{footer[phase]}</p>
    </section>
  );
}

interface PollOptionProps {
  text: string;
  votes: number;
  /**
   * Sets both the width of the bar and the number shown.
   */
  percent: number;
  isLeader: boolean;
  /** The user has voted, so results are shown. */
  isVoted: boolean;
  /**
   * Marks the user's own choice with a check and an amber ring. It is independent of isLeader,
   * which colours the bar and the percentage.
   */
  isMine: boolean;
  disabled: boolean;
  onVote(): void;
}

/**
 * Until the user has voted, the bar and the numbers are left out, so the choice is made without
 * seeing the results.
 */
function PollOption({ text, votes, percent, isLeader, isVoted, isMine, disabled, onVote }: PollOptionProps) {
  return (
    <button
      type="button"
      disabled={disabled}
      onClick={onVote}
      className={cx(
        'relative flex min-h-11 items-center justify-between gap-3 overflow-hidden rounded-card bg-raised px-4 py-2.5 text-left text-sm font-semibold ring-1 ring-inset',
        'transition duration-150 not-disabled:hover:brightness-115 not-disabled:active:scale-[0.98]',
        isMine ? 'text-amber ring-amber' : 'text-white ring-hairline',
      )}
    >
      {isVoted && (
        <span
          className={cx(
            'absolute inset-y-0 left-0 transition-[width] duration-300 ease-spring starting:w-0!',
            isLeader ? 'bg-amber/22' : 'bg-white/7',
          )}
          style={{ width: `${percent}%` }}
        />
      )}
      <span className="relative flex min-w-0 items-center gap-1.5">
        <span dir="auto" className="min-w-0">
          {text}
        </span>
        {isMine && <Check aria-label="Your vote" size={16} className="shrink-0" />}
      </span>
      {isVoted && (
        <span className={cx('relative shrink-0 text-xs tabular-nums', isLeader ? 'text-amber' : 'text-muted')}>
          {percent}% ({votes})
        </span>
      )}
    </button>
  );
}
