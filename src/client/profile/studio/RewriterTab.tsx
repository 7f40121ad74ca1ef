/*
 * Renders the studio tab that takes a comment draft and offers ready-written comments to copy. The
 * draft and the flag that reveals the list live in the shared studio store, so typing and pressing
 * the button both go through studio.set and come back through useStore. The list is built from the
 * fixed texts in ALTERNATIVES, and a click hands one to copyAndNotify.
 */
import { Button, Card, Field } from '#/client/kit/index.ts';
import { copyAndNotify, useStore } from '#/services/lib/index.ts';
import { announce, type Studio } from './studio.ts';

/**
 * The key of an entry serves as its heading, its React key and its name in the copy toast, so keys
 * must read well on screen. Entries appear in the order written here.
 */
const ALTERNATIVES = {
  Supportive: 'This is beautiful work, and you get better with every post. Keep going! 🔥👏',
  Professional: 'An accomplished visual composition. The technical depth shows in every detail.',
  'Hyped / Gen-Z': 'Nahhh the line work is unreal, you ate this one fr 🤯',
  Analytical: 'The colour grading leads the eye well, and the framing keeps the focal points in balance.',
  'Question / CTA': 'Stunning result! Which tool or software did you use to make it?',
};

export function RewriterTab({ studio }: { studio: Studio }) {
  const { draft, hasAlternatives } = useStore(studio, (state) => state);

  function rewrite(): void {
    // A draft of nothing but spaces leaves the state untouched and shows no toast.
    if (!draft.trim()) return;
    studio.set({ hasAlternatives: true });
    // The 5 is plain text here, in the card and on the button, so it has to be kept in step with
    // the number of entries in ALTERNATIVES.
    announce('Comment rewritten in 5 custom tone styles! ✨');
  }

  return (
    <>
      <Card
        title="AI Comment Style Rewriter"
        text="Draft a quick idea below and let AI adapt it into 5 engagement-optimised tones for your audience."
      >
        <Field
          label="Comment draft"
          labelHidden
          rows={3}
          placeholder="Type a quick comment draft..."
          value={draft}
          onChange={(text) => studio.set({ draft: text })}
        />
        <Button variant="accent" fullWidth onClick={rewrite} className="text-sm!">
          Rewrite Comment in 5 Distinct Tones ✨
        </Button>
      </Card>
      {hasAlternatives && (
        <section className="grid gap-2">
          <h3 className="mb-1 text-lg font-extrabold text-white">Generated Alternatives</h3>
          {Object.entries(ALTERNATIVES).map(([style, text]) => (
            <button
              key={style}
              type="button"
              onClick={() => copyAndNotify(text, `Copied ${style} comment to clipboard! 📋`)}
              className="surface p-4 text-left transition-colors hover:bg-raised"
            >
              <span className="mb-1 flex items-center justify-between">
                <span className="text-sm font-bold text-amber">{style} Style</span>
                <span className="text-xs text-muted">Click to copy</span>
              </span>
              <span className="text-white">"{text}"</span>
            </button>
          ))}
        </section>
      )}
    </>
  );
}
