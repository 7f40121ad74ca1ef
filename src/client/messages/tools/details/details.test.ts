import { expect, test, vi } from 'vitest';
import { toasts } from '#/services/lib/notify.ts';
import type { ChatMessage } from '../../chatMessage.ts';
import { blockAndReport } from './blockAndReport.ts';
import { galleryItemsOf } from './galleryItems.ts';

const { report, block } = vi.hoisted(() => ({ report: vi.fn(), block: vi.fn() }));
vi.mock('#/services/messagingService.ts', () => ({ messagingService: { reportMessage: (id: string) => report(id) } }));
vi.mock('#/services/socialService.ts', () => ({
  socialService: { reportContent: (body: { contentId: string }) => report(body.contentId) },
}));
vi.mock('#/services/state/relationshipStore.ts', () => ({ relationshipStore: { block } }));

const message = (id: string, fields: Partial<ChatMessage> = {}): ChatMessage => ({
  id,
  serverMessageId: id,
  sender: 'ada',
  time: '10:00',
  ...fields,
});

test('the gallery lists sent media, but nothing deleted and nothing that is meant to be seen once', () => {
  const items = galleryItemsOf([
    message('text', { text: 'Hello' }),
    message('voice', { type: 'audio', audioUrl: 'a' }),
    message('gif', { type: 'gif', imageUrl: 'g', text: 'Dance' }),
    message('note', { type: 'video_note', url: 'n' }),
    message('deleted', { type: 'image', url: 'd', deletedAt: 1 }),
    message('once', { type: 'disappearing_media', mediaType: 'image', url: 'o' }),
  ]);
  expect(items).toMatchObject([
    { type: 'audio', title: 'Voice note', fileType: 'AUDIO', url: 'a' },
    { type: 'image', title: 'Dance', url: 'g' },
  ]);
});

const THREAD = [message('msg_1'), message('msg_2'), message('msg_3', { deletedAt: 1 }), message('msg_4', { sender: 'me' })];

test.each([
  { messages: THREAD, isReported: true, isBlocked: true, target: 'msg_2', kinds: ['success'] },
  { messages: [], isReported: true, isBlocked: true, target: 'user_ada', kinds: ['success'] },
  { messages: THREAD, isReported: false, isBlocked: true, target: 'msg_2', kinds: ['error'] },
  { messages: THREAD, isReported: true, isBlocked: false, target: 'msg_2', kinds: [] },
])('Block & Report of $target (reported: $isReported, blocked: $isBlocked) announces only what happened', async (row) => {
  toasts.reset();
  report.mockImplementation(() => (row.isReported ? Promise.resolve() : Promise.reject(new Error('Offline'))));
  block.mockResolvedValue(row.isBlocked);
  expect(await blockAndReport({ id: 'chat', name: 'Ada', avatar: '', backendRecipientId: 'user_ada' }, row.messages)).toBe(row.isBlocked);
  expect(report).toHaveBeenLastCalledWith(row.target);
  expect(toasts.get().list.map(({ kind }) => kind)).toEqual(row.kinds);
});
