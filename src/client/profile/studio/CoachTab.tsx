import { Bot } from 'lucide-react';
import { Button, cx, Field, Spinner } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { QUICK_PROMPTS } from './coach.ts';
import { askCoach, type Studio } from './studio.ts';

export function CoachTab({ studio }: { studio: Studio }) {
  const { messages, question, isCoachPending } = useStore(studio, (state) => state);
  return (
    <>
      <div className="flex items-center gap-3">
        <span className="accent grid size-11 place-items-center rounded-full">
          <Bot aria-hidden size={22} />
        </span>
        <div>
          <h3 className="text-lg font-extrabold text-white">AI Creator Coach Engine</h3>
          <p className="text-xs font-bold text-green">Online & Active</p>
        </div>
      </div>
      {/* A reversed column stays scrolled to its end as messages arrive. */}
      <div className="flex min-h-24 flex-1 basis-0 flex-col-reverse overflow-y-auto">
        <div role="log" aria-label="Conversation with the coach" className="mb-auto flex flex-col items-start gap-2">
          {messages.map(({ id, role, text }) => (
            <p
              key={id}
              className={cx(
                'max-w-[85%] rounded-media px-4 py-2.5',
                role === 'user' ? 'self-end rounded-br-tail bg-orange text-ink' : 'rounded-bl-tail bg-card text-white',
              )}
            >
              {text}
            </p>
          ))}
          {isCoachPending && (
            <p className="flex items-center gap-2 py-2 text-sm text-muted">
              <Spinner size={16} />
              AI Coach is analyzing audience signals...
            </p>
          )}
        </div>
      </div>
      <div className="flex flex-wrap gap-2 *:px-3 *:text-xs">
        {QUICK_PROMPTS.map(({ label, prompt }) => (
          <Button key={label} size="small" onClick={() => askCoach(studio, prompt)}>
            {label}
          </Button>
        ))}
      </div>
      <form
        className="flex gap-2"
        onSubmit={(event) => {
          event.preventDefault();
          askCoach(studio);
        }}
      >
        <Field
          label="Your question"
          labelHidden
          variant="pill"
          placeholder="Ask your AI Creator Coach anything about growth..."
          autoComplete="off"
          value={question}
          onChange={(text) => studio.set({ question: text })}
          className="min-w-0 flex-1 [&_input]:text-ellipsis"
        />
        <Button type="submit" variant="accent">
          Send
        </Button>
      </form>
    </>
  );
}
