import { defineMemberRoutes, type MemberCall } from '../memberRoutes.ts';
import { defineRoutes } from '../router.ts';
import { findMessage, messagingError, ownsConversation, requireSafeId } from './messages/access.ts';
import { deleteMessage, editMessage } from './messages/change.ts';
import { countUnread, listConversations, startConversation } from './messages/conversations.ts';
import { serveAttachment, uploadAttachment } from './messages/media.ts';
import { reportMessage, toggleReaction } from './messages/reactions.ts';
import { connect, issueConversationTicket, issueInboxTicket, signalTyping } from './messages/realtime.ts';
import { sendMessage } from './messages/send.ts';
import { showThread } from './messages/thread.ts';

const ANY_METHOD = 'GET|HEAD|POST|PUT|PATCH|DELETE';
const NOT_FOUND = 'Messaging endpoint not found.';

async function handleThread(call: MemberCall): Promise<Response> {
  const id = requireSafeId(call.params.conversationId, 'Invalid conversation.');
  // A repeated send gets its first response, even if one of them has blocked the other since.
  const conversation = await ownsConversation(call.db.db, id, call.userId, { blocks: call.request.method !== 'POST' });
  if (call.request.method === 'GET') return showThread(call, conversation);
  if (call.request.method === 'POST') return sendMessage(call, conversation);
  throw messagingError(404, NOT_FOUND);
}

async function handleMessage(call: MemberCall): Promise<Response> {
  const { request, db, userId, params } = call;
  const id = requireSafeId(params.conversationId, 'Invalid message reference.');
  const messageId = requireSafeId(params.messageId, 'Invalid message reference.');
  const conversation = await ownsConversation(db.db, id, userId, { blocks: false });
  const message = await findMessage(db.db, messageId, userId, id);
  if (request.method === 'PATCH') return editMessage(call, message, conversation);
  if (request.method === 'DELETE') return deleteMessage(call, message, conversation);
  throw messagingError(404, NOT_FOUND);
}

export const handleMessagesRoutes = defineMemberRoutes(
  '/api/messages',
  [
    ['POST', '/realtime-ticket', issueConversationTicket],
    ['POST', '/realtime-inbox-ticket', issueInboxTicket],
    ['POST', '/typing', signalTyping],
    ['GET', '/unread-count', countUnread],
    ['GET', '/conversations', listConversations],
    ['POST', '/conversations/:userId', startConversation],
    ['POST', '/conversations/:conversationId/media', uploadAttachment],
    [ANY_METHOD, '/conversations/:conversationId/messages', handleThread],
    [ANY_METHOD, '/conversations/:conversationId/messages/:messageId', handleMessage],
    ['POST', '/messages/:messageId/reactions', toggleReaction],
    ['POST', '/messages/:messageId/report', reportMessage],
  ],
  {
    notFound: () => NOT_FOUND,
    // <img> and <video> cannot send the session header, so a ticket in the URL authorises the request.
    publicRoutes: [['GET', /^\/media\/users\/[^/]+\/messages\/[^/]+\/[^/]+$/, serveAttachment]],
  },
);

export const handleMessagesRealtimeRoute = defineRoutes('/api/messages/realtime', [[ANY_METHOD, '', connect]], {
  notFound: () => {
    throw messagingError(426, 'WebSocket upgrade required.');
  },
});
