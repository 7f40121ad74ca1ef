import { useState } from 'react';
import { MASCOT_LIKE_PICTURE } from '#/client/common/mascotData.ts';
import { Button, Sheet } from '#/client/kit/index.ts';

/** Tried in order until one loads. The last is a data URL, so it cannot fail. */
const PICTURES = ['/like_button_mascot.jpg', '/like_button_mascot_optimized.jpg', '/Like%20button%20mascot.jpg', MASCOT_LIKE_PICTURE];

const HEADING = 'Encourage creators by showing your love for their content.';

/** Shown after the first like on a device. */
export default function LikeMascotBanner({ isOpen, onClose }: { isOpen: boolean; onClose(): void }) {
  const [step, setStep] = useState(0);
  return (
    <Sheet open={isOpen} onClose={onClose} title={HEADING} titleHidden closeLabel="Close like banner" glow>
      <img
        src={PICTURES[step]}
        alt="Like Button Mascot"
        loading="eager"
        fetchPriority="high"
        decoding="sync"
        draggable={false}
        onError={() => setStep((now) => Math.min(now + 1, PICTURES.length - 1))}
        className="mx-auto mt-8 aspect-video w-full rounded-media object-cover ring-1 ring-hairline"
      />
      <p aria-hidden className="mx-auto mt-5 max-w-80 text-center text-xl font-extrabold text-balance text-white select-none">
        {HEADING}
      </p>
      <Button variant="accent" size="large" fullWidth onClick={onClose} className="mt-6">
        let's support
      </Button>
    </Sheet>
  );
}
