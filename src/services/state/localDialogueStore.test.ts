import { expect, test, vi } from 'vitest';
import { fakePage } from '../testing/fakePage.ts';

const { stored, window } = fakePage();
const dialogues = { ...(await import('./localDialogueLists.ts')), ...(await import('./localDialogueStore.ts')) };
const KEY = 'kelumi_creator_dialogues_v1';

test("reactions and replies to a creator's stories form one local conversation", () => {
  const changed = vi.fn();
  window.addEventListener(dialogues.MESSAGES_STATE_EVENT, changed);
  expect([dialogues.loadCreatorDialogues(), stored.get(KEY)]).toEqual([[], '[]']);

  const story = { id: 'story_1', mediaUrl: 'a.mp4' };
  const creator = { creatorId: 'usr_2', creatorName: 'Obi', creatorAvatar: 'obi.jpg', story };
  dialogues.recordStatusInteraction({ ...creator, emoji: '🔥' });
  dialogues.recordStatusInteraction({ ...creator, text: 'Where is this?' });
  expect(dialogues.loadCreatorDialogues()).toMatchObject([
    { id: 'creator_usr_2', name: 'Obi', prefixIcon: '💬', previewText: 'Replied to status: "Where is this?"', unreadCount: 2 },
  ]);
  const thread = dialogues.loadChatThread('usr_2');
  expect(thread).toMatchObject([
    { type: 'status_reaction', emoji: '🔥', statusStory: { ...story, creatorName: 'Obi' } },
    { type: 'status_reply', text: 'Where is this?' },
  ]);
  expect(dialogues.loadChatThread('creator_usr_2')).toEqual(thread);

  expect(dialogues.getLocalUnreadTotal()).toBe(2);
  dialogues.markDialogueRead('creator_usr_2');
  expect(dialogues.getLocalUnreadTotal()).toBe(0);
  changed.mockClear();
  dialogues.markDialogueRead('creator_usr_2');
  expect(changed).not.toHaveBeenCalled();
});

test('a stored value that is not an array reads as empty and is not overwritten', () => {
  stored.set(KEY, '{}');
  stored.set('kelumi_chat_thread_usr_3', '[]');
  const fallback = dialogues.loadChatThread('usr_2');
  expect([dialogues.loadCreatorDialogues(), stored.get(KEY)]).toEqual([[], '{}']);
  expect(dialogues.loadChatThread('usr_3', fallback)).toBe(fallback);
});
