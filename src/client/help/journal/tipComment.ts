/*
 * Fills a creator from the author fields that a comment carries, with defaults for an empty
 * username or avatar, and passes it on with the comment's id.
 */
import { blankCreator } from '#/services/blankCreator.ts';
import type { JournalComment } from '#/services/journalService.ts';
import { openTip } from '#/services/state/tip.ts';

/** Opens the tip sheet for a comment's author. */
export function tipComment({ id, authorId, authorName, username, avatarUrl }: JournalComment): void {
  const creator = blankCreator({
    id: authorId,
    name: authorName,
    username: username || 'creator',
    avatar: avatarUrl || '',
  });
  openTip(creator, null, id);
}
