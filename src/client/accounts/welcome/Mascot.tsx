import { cx } from '#/client/kit/index.ts';
import { WUMBLE_PICTURES, type WumblePicture } from './content.ts';

/** The mascot, as large as the step has room for, or small in the corner. Animates in whenever the picture changes. */
export function Mascot({ picture, compact }: { picture: WumblePicture; compact: boolean }) {
  const source = WUMBLE_PICTURES[picture];
  return (
    <div className={cx('pointer-events-none', compact ? 'absolute top-0 -right-1 size-19' : 'wumble relative mx-auto')}>
      <img
        key={source}
        src={source}
        alt="Wumble Mascot"
        draggable={false}
        loading="eager"
        fetchPriority="high"
        onError={({ currentTarget }) => {
          if (!currentTarget.src.includes('hello')) currentTarget.src = WUMBLE_PICTURES.welcome;
        }}
        className="wumble-arrive absolute size-full"
      />
    </div>
  );
}
