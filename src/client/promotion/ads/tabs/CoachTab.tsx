import { Bot } from 'lucide-react';
import type { SubmitEvent } from 'react';
import { Button, cx, DemoNote, Field } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { askCoach, type Draft } from '../draft.ts';
import { SUGGESTIONS } from './coach.ts';

export function CoachTab({ draft }: { draft: Draft }) {
  const { messages, question } = useStore(draft, (state) => ({ messages: state.messages, question: state.question }));
  const send = (event: SubmitEvent) => {
    event.preventDefault();
    askCoach(draft);
  };
  return (
    <div className="flex flex-1 flex-col gap-3 px-4 pb-5">
      <div className="flex items-center gap-3 rounded-media bg-card p-3.5 ring-1 ring-hairline ring-inset">
        <span className="accent grid size-11 shrink-0 place-items-center rounded-full">
          <Bot aria-hidden size={22} />
        </span>
        <div className="min-w-0">
          <h2 className="font-extrabold text-white">Kelumi Campaign Intelligence</h2>
          <p className="text-sm text-muted">Algorithmic placement advice and budget modeling</p>
        </div>
      </div>
      <DemoNote className="px-1">Demonstration: scripted replies with sample figures.</DemoNote>
      {/* A reversed column stays scrolled to its end as messages arrive. */}
      <div className="flex min-h-40 flex-1 basis-0 flex-col-reverse overflow-y-auto">
        <div role="log" aria-label="Conversation with the coach" className="mb-auto flex flex-col gap-3">
          {messages.map(({ sender, text, timestamp }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: messages are only ever appended
            <div key={index} className={cx('flex max-w-[85%] flex-col gap-1', sender === 'user' ? 'items-end self-end' : 'items-start')}>
              <p
                className={cx(
                  'rounded-media px-4 py-2.5 wrap-anywhere',
                  sender === 'user' ? 'rounded-br-tail bg-orange text-ink' : 'rounded-bl-tail bg-card text-white',
                )}
              >
                {text}
              </p>
              <time className="px-1 text-xs text-muted tabular-nums">{timestamp}</time>
            </div>
          ))}
        </div>
      </div>
      <div className="scroll-row -mx-4 gap-2 px-4">
        {SUGGESTIONS.map((suggestion) => (
          <Button key={suggestion} size="small" onClick={() => draft.set({ question: suggestion })} className="text-xs">
            {suggestion}
          </Button>
        ))}
      </div>
      <form onSubmit={send} className="flex gap-2">
        <Field
          label="Your question"
          labelHidden
          variant="pill"
          placeholder="Ask campaign performance advice..."
          autoComplete="off"
          value={question}
          onChange={(text) => draft.set({ question: text })}
          className="min-w-0 flex-1 [&_input]:text-ellipsis [&_input]:placeholder:text-sm"
        />
        <Button type="submit" variant="accent">
          Send
        </Button>
      </form>
    </div>
  );
}
