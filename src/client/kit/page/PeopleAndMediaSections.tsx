/*
 * Shows the people and media components with sample data. The interactive part is Clip, a video
 * whose playback follows both its visibility and the viewer's taps. Its hooks for visibility,
 * video and presses meet in the component's state, and the caption and the mute icon are drawn
 * from the same values that drive the video.
 */
import { Volume2, VolumeX } from 'lucide-react';
import { useRef, useState } from 'react';
import { notify } from '#/services/lib/index.ts';
import {
  Avatar,
  Button,
  CountBadge,
  IconButton,
  MediaThumb,
  PersonLine,
  type PressPoint,
  Scrubber,
  useManagedVideo,
  usePress,
  useVisible,
  VerifiedBadge,
  ZoomPicture,
} from '../index.ts';
import { CameraDemo, VoiceNoteDemo } from './CaptureDemos.tsx';
import { Row, Section } from './Section.tsx';

const CLIP = '/vedur_uzidu_zez_oz.mp4';

/**
 * The count of 1200 comes out as 99+. The last line has no detail, so its handle moves down to the
 * second line.
 */
export function PeopleSection() {
  return (
    <Section title="People">
      <Row>
        <Avatar src="/avatars/amara.jpg" name="Amara" size={64} ring />
        <Avatar src="/avatars/tobi.jpg" name="Tobi" size={52} online />
        <Avatar src="/missing.png" name="Somebody" size={44} />
        <VerifiedBadge size={28} />
        <CountBadge count={7} />
        <CountBadge count={1200} />
      </Row>
      <PersonLine
        name="Amara Okafor"
        avatar="/avatars/amara.jpg"
        handle="amara"
        verified
        time="2h"
        detail="Surulere, Lagos"
        ring
        onOpen={() => notify('Amara')}
      >
        <Button size="small" variant="accent">
          Follow
        </Button>
      </PersonLine>
      <PersonLine name="Ọlákúnlé Adébáyọ̀-Ṣóyínká with a long name" avatar="/avatars/tobi.jpg" handle="kunle" badge="Creator" online />
    </Section>
  );
}

function Clip() {
  const box = useRef<HTMLDivElement>(null);
  const visible = useVisible(box, { ratio: 0.65 });
  // The viewer's wish, kept apart from visibility: scrolling away stops the clip but leaves this
  // true, so it plays again on return, while a clip paused by a tap stays paused.
  const [wantsToPlay, setWantsToPlay] = useState(true);
  // Starts muted because browsers commonly block autoplay with sound.
  const [muted, setMuted] = useState(true);
  // Placed as left and top inside the box. The coordinates also form the key, so a double tap
  // elsewhere mounts a new heart.
  const [heart, setHeart] = useState<PressPoint>();
  const playing = visible && wantsToPlay;
  // Out of view the hook gets no source. Its onMuted callback sets the same state as the button,
  // so the icon follows when the hook calls it.
  const video = useManagedVideo({ src: visible ? CLIP : undefined, playing, muted, onMuted: () => setMuted(true) });
  const press = usePress({
    onTap: () => setWantsToPlay(!wantsToPlay),
    onDoubleTap: setHeart,
    onLongPress: () => notify('Held', 'info'),
  });
  return (
    <div ref={box} {...press} className="relative aspect-[4/5] overflow-hidden rounded-media bg-card">
      <video ref={video} loop className="absolute inset-0 size-full object-cover" />
      {heart && (
        <span key={`${heart.x} ${heart.y}`} className="absolute size-12 -translate-1/2 text-3xl" style={{ left: heart.x, top: heart.y }}>
          ❤️
        </span>
      )}
      <IconButton
        label={muted ? 'Unmute' : 'Mute'}
        icon={muted ? VolumeX : Volume2}
        variant="glass"
        onClick={() => setMuted(!muted)}
        className="absolute top-3 right-3"
      />
      <div className="shade-up absolute inset-x-0 bottom-0 px-4 pt-10 pb-1">
        <p className="font-bold text-white">{playing ? 'Playing' : 'Paused'}</p>
        <Scrubber media={video} />
      </div>
    </div>
  );
}

export function MediaSection() {
  return (
    <Section title="Media">
      <Clip />
      <VoiceNoteDemo />
      <CameraDemo />
      <div className="grid grid-cols-3 gap-1.5">
        <MediaThumb src="/like_button_mascot.jpg" alt="Wumble with a heart" className="aspect-square rounded-card" />
        <MediaThumb src={CLIP} className="aspect-square rounded-card" />
        <MediaThumb src="/science_reel_mascot.jpg" kind="video" poster="/science_reel_mascot.jpg" className="aspect-square rounded-card" />
      </div>
      <div className="relative h-60">
        <ZoomPicture src="/like_button_mascot.jpg" alt="Wumble with a heart" />
      </div>
    </Section>
  );
}
