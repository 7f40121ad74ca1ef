/*
 * Lists words as pills and reports a click on a remove button. It keeps no copy of the list, so a
 * pill disappears only when the parent passes new `words`.
 */
import { X } from 'lucide-react';

interface WordTagsProps {
  /**
   * Must not repeat a word, since each serves as its own key.
   */
  words: readonly string[];
  onRemove(word: string): void;
}

/** Words as pills, each with a button that removes it. */
export const WordTags = ({ words, onRemove }: WordTagsProps) => (
  <ul className="flex flex-wrap gap-2">
    {words.map((word) => (
      <li key={word} className="flex h-9 max-w-full items-center rounded-full bg-amber/12 pl-3.5 text-sm font-semibold text-amber">
        <span className="truncate">{word}</span>
        <button
          type="button"
          aria-label={`Remove ${word}`}
          onClick={() => onRemove(word)}
          className="touch-target grid size-9 shrink-0 place-items-center rounded-full"
        >
          <X aria-hidden size={15} />
        </button>
      </li>
    ))}
  </ul>
);
