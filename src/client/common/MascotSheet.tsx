/*
 * Shows a sheet with a picture, a heading, an optional text and one large button. The parent owns
 * `isOpen`, and the sheet's own close control and the large button both call the same `onClose`,
 * so the parent cannot tell them apart.
 */
import { useState } from 'react';
import { Button, Sheet } from '#/client/kit/index.ts';

interface MascotSheetProps {
  isOpen: boolean;
  onClose(): void;
  /** Tried in order until one loads. The last should be a data URL, which cannot fail. */
  pictures: readonly string[];
  alt: string;
  heading: string;
  text?: string;
  closeLabel: string;
  buttonLabel: string;
}

/** A one-time greeting from the mascot. */
export function MascotSheet({ isOpen, onClose, pictures, alt, heading, text, closeLabel, buttonLabel }: MascotSheetProps) {
  // The index of the picture being tried. With three pictures, two errors move it from 0 to 2,
  // where it stays. It is not reset when the sheet closes, so pictures that failed are skipped
  // while the component stays mounted.
  const [step, setStep] = useState(0);
  return (
    <Sheet open={isOpen} onClose={onClose} title={heading} titleHidden closeLabel={closeLabel} glow>
      <img
        src={pictures[step]}
        alt={alt}
        loading="eager"
        fetchPriority="high"
        decoding="sync"
        draggable={false}
        onError={() => setStep((now) => Math.min(now + 1, pictures.length - 1))}
        className="mx-auto mt-8 aspect-video w-full rounded-media object-cover ring-1 ring-hairline"
      />
      <p aria-hidden className="mx-auto mt-5 max-w-80 text-center text-xl font-extrabold text-balance text-white select-none">
        {heading}
      </p>
      {text && <p className="mt-2 text-center text-balance text-muted">{text}</p>}
      <Button variant="accent" size="large" fullWidth onClick={onClose} className="mt-6">
        {buttonLabel}
      </Button>
    </Sheet>
  );
}
