/*
 * Displays a recovery code so that it can be selected with one click or copied with the button;
 * the setup and recovery steps share it.
 */
import { CopyButton } from '#/client/common/CopyButton.tsx';

/**
 * The title doubles as the section's accessible name. If copying fails, the message tells the user
 * to write the code down.
 */
export function RecoveryCodeBox({ title, code }: { title: string; code: string }) {
  return (
    <section
      aria-label={title}
      className="flex flex-col items-center gap-3 rounded-media border border-dashed border-amber/50 bg-amber/6 px-3 py-5"
    >
      <h4 className="text-sm font-semibold text-soft">{title}</h4>
      {/* Dragging across the code selects it instead of swiping the sheet. */}
      <code data-base-ui-swipe-ignore className="text-center font-mono text-xl font-bold tracking-wider text-amber select-all">
        {code}
      </code>
      <CopyButton size="small" text={code} success="Recovery code copied to clipboard" failure="Could not copy. Write the code down.">
        Copy Code
      </CopyButton>
    </section>
  );
}
