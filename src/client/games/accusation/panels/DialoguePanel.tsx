/*
 * Shows a conversation as a growing list of lines with the answers below each. Pressing an answer
 * runs its action; a reply comes back as one more entry in `conversation`, and the panel then
 * moves focus and view to it. Closing only changes `open`, so the text stays in place while the
 * sheet goes away.
 */
import { useEffect, useRef } from 'react';
import { cx, Sheet } from '#/client/kit/index.ts';
import { useSinglePresses } from '../../story/useSinglePresses.ts';
import { type Action, type Conversation, close } from '../rules/actions.ts';

interface DialoguePanelProps {
  open: boolean;
  /** Kept while the panel closes. */
  conversation: Conversation | null;
  run(action: Action): void;
}

export function DialoguePanel({ open, conversation, run }: DialoguePanelProps) {
  // `visitAfter` copies the conversation for each reply, so this value changes with every new
  // entry and stays the same otherwise.
  const singlePresses = useSinglePresses(conversation);
  // Moves along with the list: only the last entry gets the ref.
  const latest = useRef<HTMLLIElement>(null);
  const length = conversation?.log.length ?? 0;
  // Depends on the length, so it runs when a reply is added and not on other renders. With a reply
  // the log grows from 1 to 2 and the new entry's first answer gets the focus.
  useEffect(() => {
    // The sheet itself takes care of the first entry.
    if (length < 2) return;
    // Without `preventScroll` the browser would jump to the button at once and spoil the smooth
    // scroll that follows.
    latest.current?.querySelector('button')?.focus({ preventScroll: true });
    latest.current?.scrollIntoView({ block: 'end', behavior: 'smooth' });
  }, [length]);

  // True until the first conversation of a visit. It has to come after the hooks, which React
  // needs in the same order on each render.
  if (!conversation) return null;
  const { npc, log } = conversation;
  return (
    <Sheet
      open={open}
      onClose={() => run(close)}
      title={npc.name}
      titleHidden
      closeLabel="Close"
      header={
        <div className="flex items-center gap-3">
          <img src={`/games/${npc.id}.jpg`} alt="" width={56} height={56} className="size-14 rounded-full ring-2 ring-amber" />
          <div>
            <p className="text-lg font-extrabold text-white">{npc.name}</p>
            <p className="text-sm text-muted">{npc.role}</p>
          </div>
        </div>
      }
    >
      <ol className="flex flex-col gap-5" {...singlePresses}>
        {log.map(({ speaker, text, options }, index) => {
          // Earlier answers are only dimmed. They remain buttons and still run their actions.
          const isLatest = index === log.length - 1;
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: entries are only appended, and may repeat
            <li key={index} ref={isLatest ? latest : undefined} className="scroll-mb-6">
              <p className="text-xs font-bold text-amber">{speaker}</p>
              <p className="mt-1.5 rounded-card rounded-tl-tail bg-raised px-4 py-3 text-base text-white">{text}</p>
              <div className="mt-2.5 flex flex-col items-end gap-2">
                {options.map(({ label, action }) => (
                  <button
                    key={label}
                    type="button"
                    onClick={() => run(action)}
                    className={cx(
                      'min-h-11 max-w-[92%] rounded-card rounded-br-tail px-4 py-2.5 text-left text-base font-bold transition active:scale-[0.98]',
                      isLatest ? 'accent' : 'text-muted ring-1 ring-white/15 ring-inset',
                    )}
                  >
                    → {label}
                  </button>
                ))}
              </div>
            </li>
          );
        })}
      </ol>
    </Sheet>
  );
}
