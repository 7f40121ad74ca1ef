// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { ChatMessage } from '../chatMessage.ts';
import { createThread } from '../thread/thread.ts';
import { CREATOR_VARIANT } from '../variants.ts';
import { MessageList } from './MessageList.tsx';

const CHAT = { id: 'chat', name: 'Halima', username: 'halima', avatar: '', backendConversationId: 'conv' };
/**
 * The id follows from the timestamp, so `message(3)` built twice has the same id and stands for
 * the same message in successive lists.
 */
const message = (timestamp: number, sender = 'halima'): ChatMessage => ({
  id: `msg_${timestamp}`,
  timestamp,
  sender,
  text: `Text ${timestamp}`,
  time: '',
});

/** Collects the text that appears in live regions, which is what a screen reader speaks by itself. */
function listen(page: HTMLElement): () => string[] {
  const spoken: string[] = [];
  const observer = new MutationObserver((records) => {
    for (const node of records.flatMap(({ addedNodes }) => [...addedNodes])) {
      // The search starts at the parent, so text counts only when it is added to a region that was
      // already on the page. A region inserted together with its content is not collected.
      const region = node.parentElement?.closest('[aria-live], [role=log], [role=status]');
      // The nearest region decides, so rows added to the log with `aria-live="off"` are left out.
      if (region && region.getAttribute('aria-live') !== 'off' && node.textContent) spoken.push(node.textContent);
    }
  });
  observer.observe(page, { childList: true, subtree: true });
  onTestFinished(() => observer.disconnect());
  // Empties the array as it returns it, so each call reports only what was added since the
  // previous one.
  return () => spoken.splice(0);
}

async function openThread() {
  // React expects this global to be set wherever `act` is used, and warns without it.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  onTestFinished(() => act(async () => root.unmount()));
  const thread = createThread(CHAT, CREATOR_VARIANT);
  await act(async () => root.render(<MessageList thread={thread} chat={CHAT} />));
  return { page, thread };
}

test('lifting the finger that selected a message does not react to it, although the emojis may have moved under it', async () => {
  const { page, thread } = await openThread();
  // The store is set directly, which opens the reaction bar without simulating a long press.
  await act(async () => thread.store.set({ messages: [message(1)], status: 'ready', reactingKey: 'msg_1' }));
  const emoji = page.querySelector('[aria-label=Reactions] button');
  const send = (type: string) => act(async () => emoji?.dispatchEvent(new MouseEvent(type, { bubbles: true, detail: 1 })));
  // A click with no pointerdown before it stands for the finger that was already down when the bar
  // appeared.
  await send('click');
  expect(thread.store.get().reactingKey).toBe('msg_1');
  // Now the press begins on the emoji itself, so the click counts and the bar closes.
  await send('pointerdown');
  await send('click');
  expect(thread.store.get().reactingKey).toBeNull();
});

test('only a message that arrives in an open chat is read out, and every message names its sender', async () => {
  const { page, thread } = await openThread();
  const spoken = listen(page);
  // `hasEarlier` keeps the partner card and the insights out of the list.
  const show = (...messages: ChatMessage[]) => act(async () => thread.store.set({ messages, status: 'ready', hasEarlier: true }));

  // The first load and then an earlier page both add rows, yet neither may be spoken.
  await show(message(3), message(4, 'me'));
  await show(message(1), message(2), message(3), message(4, 'me'));
  expect(spoken()).toEqual([]);
  // Only message 5 is new at the end, so exactly one announcement is expected, with the sender's
  // name in front.
  await show(message(1), message(2), message(3), message(4, 'me'), message(5));
  expect(spoken()).toEqual(['Halima: Text 5']);
  expect([...page.querySelectorAll('article')].map((row) => row.getAttribute('aria-label'))).toEqual([
    'Halima',
    'Halima',
    'Halima',
    'You',
    'Halima',
  ]);
});
