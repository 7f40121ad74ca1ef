import { Music2 } from 'lucide-react';
import { useState } from 'react';
import { Button, cx, Sheet } from '#/client/kit/index.ts';
import { announceEdit } from './ToolPanels.tsx';

const DEMO_SOUNDTRACKS = [
  { title: 'Third Mainland', performer: 'Sade Okun', cover: '/demo/lagoon.jpg', duration: '2:48' },
  { title: 'Talking Drum', performer: 'Ayan Collective', cover: '/demo/drummer.jpg', duration: '3:18' },
  { title: 'Danfo Rush', performer: 'Yellow Bus Band', cover: '/demo/danfo.jpg', duration: '2:15' },
  { title: 'Indigo Hands', performer: 'Mariam Sow', cover: '/demo/indigo.jpg', duration: '3:02' },
  { title: 'Twenty-One Strings', performer: 'Lamin Trio', cover: '/demo/kora.jpg', duration: '2:57' },
  { title: 'Market Day', performer: 'Efua & Friends', cover: '/demo/market.jpg', duration: '2:31' },
  { title: 'Harmattan Morning', performer: 'Jos Plateau Choir', cover: '/demo/hills.jpg', duration: '3:09' },
];

type Soundtrack = (typeof DEMO_SOUNDTRACKS)[number];

/** The "Sounds" button over the preview, and its sheet. Stays mounted while a photo is shown, to keep the choice. */
export function SoundtrackPicker({ isOffered }: { isOffered: boolean }) {
  const [isOpen, setOpen] = useState(false);
  const [chosen, setChosen] = useState<Soundtrack>();
  const choose = (track?: Soundtrack) => {
    setChosen(track);
    setOpen(false);
    announceEdit(track ? `Soundtrack: ${track.title}` : 'Soundtrack removed');
  };
  if (!isOffered) return null;
  return (
    <>
      <div className="absolute inset-x-3 top-3 flex justify-center">
        <button
          type="button"
          onClick={() => setOpen(true)}
          className="glass touch-target flex h-9 min-w-0 items-center gap-1.5 rounded-full px-3.5 text-sm font-bold text-white"
        >
          <Music2 aria-hidden size={15} className="shrink-0" />
          <span className="truncate">{chosen ? `${chosen.title} — ${chosen.performer}` : 'Sounds'}</span>
        </button>
      </div>
      <Sheet
        open={isOpen}
        onClose={() => setOpen(false)}
        title="Select soundtrack"
        closeLabel="Close"
        footer={
          chosen && (
            <Button variant="danger" fullWidth onClick={() => choose()}>
              Remove soundtrack
            </Button>
          )
        }
      >
        <div className="-mx-2 grid gap-1">
          {DEMO_SOUNDTRACKS.map((track) => (
            <button
              key={track.title}
              type="button"
              aria-pressed={track === chosen}
              onClick={() => choose(track)}
              className={cx(
                'flex items-center gap-3 rounded-media p-2 pr-4 text-left',
                track === chosen ? 'bg-amber/12' : 'hover:bg-white/6',
              )}
            >
              <img src={track.cover} alt="" className="size-12 rounded-card object-cover" />
              <span className="min-w-0 flex-1">
                <span className="block font-bold text-white">{track.title}</span>
                <span className="block text-sm text-muted">{track.performer}</span>
              </span>
              <span className="text-sm text-muted tabular-nums">{track.duration}</span>
            </button>
          ))}
        </div>
      </Sheet>
    </>
  );
}
