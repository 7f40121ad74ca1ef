/*
 * Shows the conversation with the coach and the field for the next question. Sending calls
 * askCoach, which adds the question to the messages at once and the reply a moment later, and both
 * reach this tab through the store.
 */
import { Bot } from 'lucide-react';
import { CoachChat } from '#/client/common/CoachChat.tsx';
import { Button, DemoNote, IconDisc } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { askCoach, type Draft } from '../draft.ts';
import { SUGGESTIONS } from './coach.ts';

export function CoachTab({ draft }: { draft: Draft }) {
  // Typing and the suggestions write to the same question. A suggestion replaces what was typed
  // but is not sent, so it can still be edited. In the chat, 'user' messages count as own and any
  // others as the coach's.
  const { messages, question } = useStore(draft, (state) => ({ messages: state.messages, question: state.question }));
  return (
    <div className="flex flex-1 flex-col gap-3 px-4 pb-5">
      <div className="surface flex items-center gap-3 p-3.5">
        <IconDisc icon={Bot} variant="accent" />
        <div className="min-w-0">
          <h2 className="font-extrabold text-white">Kelumi Campaign Intelligence</h2>
          <p className="text-sm text-muted">Algorithmic placement advice and budget modeling</p>
        </div>
      </div>
      <DemoNote className="px-1">Demonstration: scripted replies with sample figures.</DemoNote>
      <CoachChat
        messages={messages.map(({ sender, text, timestamp }) => ({ isOwn: sender === 'user', text, time: timestamp }))}
        placeholder="Ask campaign performance advice..."
        question={question}
        onQuestionChange={(text) => draft.set({ question: text })}
        onSend={() => askCoach(draft)}
      >
        <div className="scroll-row -mx-4 gap-2 px-4">
          {SUGGESTIONS.map((suggestion) => (
            <Button key={suggestion} size="small" onClick={() => draft.set({ question: suggestion })} className="text-xs">
              {suggestion}
            </Button>
          ))}
        </div>
      </CoachChat>
    </div>
  );
}
