/*
 * Shows the discussion of one article: it loads the comments for `slug`, posts new ones and passes
 * a comment on when the reader wants to tip it. The list and the note are stored together with the
 * slug they belong to, so that a render or a late response can be checked against the article on
 * screen. Loading and posting may overlap, so both merge into the current list by id instead of
 * replacing it. The draft is separate state and stays when the slug changes.
 */
import { type FormEvent, useEffect, useState } from 'react';
import { Avatar, Button, Field } from '#/client/kit/index.ts';
import { type JournalComment, journalService, UNAVAILABLE } from '#/services/journalService.ts';
import { failureText, notAvailable } from '#/services/lib/index.ts';
import { formatCommentDate, pictureUrl } from './untrusted.ts';

const MAX_LENGTH = 1000;

interface Discussion {
  slug: string;
  comments: JournalComment[];
  /** Shown under the form. */
  note: string;
}

/** A comment that was just posted may or may not be in a list that was requested around the same time. */
const withoutRepeats = (comments: JournalComment[]): JournalComment[] => [
  ...new Map(comments.map((comment) => [comment.id, comment])).values(),
];

interface JournalCommentsProps {
  slug: string;
  /** Only the app has a wallet to tip from. */
  onTipComment?(comment: JournalComment): void;
}

export function JournalComments({ slug, onTipComment }: JournalCommentsProps) {
  const [discussion, setDiscussion] = useState<Discussion>({ slug, comments: [], note: '' });
  const [draft, setDraft] = useState('');
  const [isPosting, setPosting] = useState(false);
  // The effect that resets the state runs only after a render with the new slug. Until then the
  // state still belongs to the previous article, so this render shows an empty discussion instead.
  const { comments, note } = discussion.slug === slug ? discussion : { comments: [], note: '' };

  /** Drops a response that arrives after the reader has moved on to another article. */
  const update = (change: (current: Discussion) => Partial<Discussion>) =>
    setDiscussion((current) => (current.slug === slug ? { ...current, ...change(current) } : current));

  useEffect(() => {
    let isCurrent = true;
    // Checks the effect run rather than the slug: leaving an article and returning starts a new
    // request, and the answer to the first one is dropped. `update` compares slugs, so a comment
    // posted before leaving can still appear after the return.
    const show = (change: (current: Discussion) => Partial<Discussion>) =>
      isCurrent && setDiscussion((current) => ({ ...current, ...change(current) }));
    setDiscussion({ slug, comments: [], note: '' });
    // Merges with what was posted during loading. A `Map` keeps the first position but the last
    // value of an id: posted [7] and loaded [9, 7] give [7, 9], with 7 as the server listed it.
    journalService.getComments(slug).then(
      (loaded) => show(({ comments: posted }) => ({ comments: withoutRepeats([...posted, ...loaded]) })),
      () => show(() => ({ note: UNAVAILABLE })),
    );
    return () => {
      isCurrent = false;
    };
  }, [slug]);

  async function post(event: FormEvent): Promise<void> {
    event.preventDefault();
    const body = draft.trim();
    // A draft of spaces trims to nothing and is not sent, and a second submit is ignored while the
    // first is pending.
    if (!body || isPosting) return;
    setPosting(true);
    update(() => ({ note: '' }));
    try {
      const comment = await journalService.postComment(slug, body);
      // The new comment goes first. If loading has already brought it, it moves to the front and
      // keeps the loaded values.
      update((current) => ({ comments: withoutRepeats([comment, ...current.comments]) }));
      // Keeps what was typed in the meantime.
      setDraft((current) => (current === draft ? '' : current));
    } catch (error) {
      // The draft is cleared only after a successful post, so the reader can send the same text
      // again.
      update(() => ({ note: failureText(error, 'Could not publish your comment. Sign in and try again.') }));
    }
    setPosting(false);
  }

  return (
    <section aria-label="Article discussion" className="mt-14 border-t border-hairline pt-9">
      <h2 className="text-2xl font-extrabold text-white">The discussion</h2>
      <p className="mt-1 text-muted">Add your perspective. Keep it thoughtful, useful and respectful.</p>
      <form onSubmit={post} className="mt-5">
        <Field
          label="Write a comment"
          labelHidden
          placeholder="What did this article make you think about?"
          rows={3}
          maxLength={MAX_LENGTH}
          value={draft}
          onChange={setDraft}
        />
        <Button type="submit" variant="accent" loading={isPosting} disabled={!draft.trim()} className="mt-3">
          {isPosting ? 'Posting…' : 'Post comment'}
        </Button>
        <p role="status" className="mt-3 text-soft empty:hidden">
          {note}
        </p>
      </form>
      {comments.length === 0 && !isPosting && note !== UNAVAILABLE && (
        <p className="mt-8 text-muted">No comments yet. Start the conversation.</p>
      )}
      <ul className="mt-7 space-y-6">
        {comments.map((comment) => (
          <li key={comment.id} className="flex gap-3">
            <Avatar src={pictureUrl(comment.avatarUrl)} size={40} />
            <div className="min-w-0 flex-1">
              <p className="text-sm text-muted">
                <strong dir="auto" className="mr-2 text-base text-white">
                  {comment.authorName}
                </strong>
                {formatCommentDate(comment.createdAt)}
              </p>
              <p dir="auto" className="mt-0.5 whitespace-pre-wrap text-soft">
                {comment.body}
              </p>
              {comment.canReceiveTips && (
                <Button size="small" className="mt-2.5" onClick={() => (onTipComment ? onTipComment(comment) : notAvailable())}>
                  <img src="/tip-coin.svg" alt="" width={18} height={18} />
                  Tip this comment
                </Button>
              )}
            </div>
          </li>
        ))}
      </ul>
    </section>
  );
}
