/*
 * Full-screen placeholder: the area goes into the message, all other props go to the frame.
 */
import { FullScreen, NotHereYet } from '#/client/kit/index.ts';

interface NotHereOverlayProps {
  open: boolean;
  onClose(): void;
  title: string;
  area: string;
}

export default function NotHereOverlay({ area, ...screen }: NotHereOverlayProps) {
  return (
    <FullScreen {...screen}>
      <NotHereYet area={area} />
    </FullScreen>
  );
}
