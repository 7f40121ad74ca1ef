/*
 * Shows the coach conversation held in the studio store. The draft question, the messages and the
 * pending flag all live there, so the tab has no state of its own and the conversation survives a
 * change of tab. Typing writes the draft to the store. Sending and the quick prompts both end in
 * `askCoach`: sending passes only the store, while a quick prompt also passes its own text.
 */
import { Bot } from 'lucide-react';
import { CoachChat } from '#/client/common/CoachChat.tsx';
import { Button, IconDisc } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { QUICK_PROMPTS } from './coach.ts';
import { askCoach, type Studio } from './studio.ts';

export function CoachTab({ studio }: { studio: Studio }) {
  // `isCoachPending` alone decides whether the waiting line is shown. A message counts as the
  // user's own only when its role is `user`.
  const { messages, question, isCoachPending } = useStore(studio, (state) => state);
  return (
    <>
      <div className="flex items-center gap-3">
        <IconDisc icon={Bot} variant="accent" />
        <div>
          <h3 className="text-lg font-extrabold text-white">AI Creator Coach Engine</h3>
          <p className="text-xs font-bold text-green">Online & Active</p>
        </div>
      </div>
      <CoachChat
        messages={messages.map(({ role, text }) => ({ isOwn: role === 'user', text }))}
        pendingText={isCoachPending ? 'AI Coach is analyzing audience signals...' : undefined}
        placeholder="Ask your AI Creator Coach anything about growth..."
        question={question}
        onQuestionChange={(text) => studio.set({ question: text })}
        onSend={() => askCoach(studio)}
      >
        <div className="flex flex-wrap gap-2 *:px-3 *:text-xs">
          {QUICK_PROMPTS.map(({ label, prompt }) => (
            <Button key={label} size="small" onClick={() => askCoach(studio, prompt)}>
              {label}
            </Button>
          ))}
        </div>
      </CoachChat>
    </>
  );
}
