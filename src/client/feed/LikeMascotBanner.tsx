/*
 * Fills the shared mascot sheet with the pictures and wording that encourage likes.
 */
import { MascotSheet } from '#/client/common/MascotSheet.tsx';
import { MASCOT_LIKE_PICTURE } from '#/client/common/mascotData.ts';

const PICTURES = ['/like_button_mascot.jpg', '/like_button_mascot_optimized.jpg', '/Like%20button%20mascot.jpg', MASCOT_LIKE_PICTURE];

/** Shown after the first like on a device. */
export default function LikeMascotBanner(props: { isOpen: boolean; onClose(): void }) {
  // The caller's props are spread first, so the fixed texts after them would win over props of the
  // same name.
  return (
    <MascotSheet
      {...props}
      pictures={PICTURES}
      alt="Like Button Mascot"
      heading="Encourage creators by showing your love for their content."
      closeLabel="Close like banner"
      buttonLabel="let's support"
    />
  );
}
