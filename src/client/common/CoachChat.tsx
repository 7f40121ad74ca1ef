import type { ReactNode } from 'react';
import { Button, cx, Field, Spinner } from '#/client/kit/index.ts';

interface CoachChatProps {
  /** Oldest first. Messages are only ever appended. */
  messages: { isOwn: boolean; text: string; time?: string }[];
  /** Shown while the coach prepares a reply. */
  pendingText?: string;
  placeholder: string;
  question: string;
  onQuestionChange(question: string): void;
  onSend(): void;
  /** Suggested questions. */
  children: ReactNode;
}

/** A conversation with a scripted coach. It fills a flex column. */
export function CoachChat(props: CoachChatProps) {
  const { messages, pendingText, placeholder, question, onQuestionChange, onSend, children } = props;
  return (
    <>
      {/* A reversed column stays scrolled to its end as messages arrive. */}
      <div className="flex min-h-32 flex-1 basis-0 flex-col-reverse overflow-y-auto">
        <div role="log" aria-label="Conversation with the coach" className="mb-auto flex flex-col gap-2">
          {messages.map(({ isOwn, text, time }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: messages are only ever appended
            <div key={index} className={cx('flex max-w-[85%] flex-col gap-1', isOwn ? 'items-end self-end' : 'items-start')}>
              <p
                className={cx(
                  'rounded-media px-4 py-2.5 wrap-anywhere',
                  isOwn ? 'rounded-br-tail bg-orange text-ink' : 'rounded-bl-tail bg-card text-white',
                )}
              >
                {text}
              </p>
              {time && <time className="px-1 text-xs text-muted tabular-nums">{time}</time>}
            </div>
          ))}
          {pendingText && (
            <p className="flex items-center gap-2 py-2 text-sm text-muted">
              <Spinner size={16} />
              {pendingText}
            </p>
          )}
        </div>
      </div>
      {children}
      <form
        className="flex gap-2"
        onSubmit={(event) => {
          event.preventDefault();
          onSend();
        }}
      >
        <Field
          label="Your question"
          labelHidden
          variant="pill"
          placeholder={placeholder}
          autoComplete="off"
          value={question}
          onChange={onQuestionChange}
          className="min-w-0 flex-1 [&_input]:placeholder:text-sm"
        />
        <Button type="submit" variant="accent">
          Send
        </Button>
      </form>
    </>
  );
}
