/**
 * Draws one numbered choice as a full-width button for the exam and scenario panels, which pass
 * numbers from 1; the number is hidden from screen readers, which read the text alone.
 */
interface ChoiceButtonProps {
  number: number;
  onClick(): void;
  children: string;
}

export const ChoiceButton = ({ number, onClick, children }: ChoiceButtonProps) => (
  <button
    type="button"
    onClick={onClick}
    className="flex min-h-13 w-full items-center gap-3 rounded-card bg-raised px-3 py-2.5 text-left font-semibold text-white transition hover:brightness-125 active:scale-[0.98]"
  >
    <span aria-hidden className="grid size-7 shrink-0 place-items-center rounded-full bg-amber/15 text-sm font-extrabold text-amber">
      {number}
    </span>
    {children}
  </button>
);
