/*
 * Shows the new user a welcome with their first name, handle and emojis, and lets the emojis rain
 * over the screen. Everything shown comes from the flow; the button passes the flow and host to
 * enterKelumi.
 */
import { Button } from '#/client/kit/index.ts';
import { formatHandle } from '#/services/lib/index.ts';
import { EmojiRain } from './EmojiRain.tsx';
import { enterKelumi, firstName } from './finish.ts';
import { StepLayout, type StepProps, useFlow } from './parts.tsx';

/**
 * Limits the row but not the rain, which gets the full list. Each emoji starts 80 ms after the one
 * before, so the sixth starts after 400 ms.
 */
const SHOWN_EMOJIS = 6;

/**
 * The row uses the emoji itself as the key, so the first six must differ from each other.
 */
export function Celebration({ flow, host }: StepProps) {
  const { name, handle, emojis } = useFlow(flow);
  return (
    <StepLayout heading={`You're in, ${firstName(name)}! 🎉`} text="Welcome to Kelumi! We celebrate the arrival of a legend">
      <p aria-hidden className="flex justify-center gap-2 text-2xl">
        {emojis.slice(0, SHOWN_EMOJIS).map((emoji, index) => (
          <span key={emoji} className="wumble-arrive" style={{ animationDelay: `${index * 80}ms` }}>
            {emoji}
          </span>
        ))}
      </p>
      <p className="surface flex flex-wrap items-center justify-center gap-x-2 px-4 py-3.5">
        <span className="text-muted">Account handle:</span> <strong className="font-extrabold text-amber">{formatHandle(handle)}</strong>
      </p>
      <EmojiRain emojis={emojis} />
      <Button variant="accent" size="large" fullWidth onClick={() => enterKelumi(flow, host)}>
        Enter Kelumi
      </Button>
    </StepLayout>
  );
}
