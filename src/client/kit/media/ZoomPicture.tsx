import { ZoomIn, ZoomOut } from 'lucide-react';
import type { ComponentProps } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { usePress } from '../gestures/usePress.ts';
import { useZoom } from '../gestures/useZoom.ts';
import { cx } from '../helpers/cx.ts';

/** A picture that fills its positioned parent, and is enlarged by a pinch, a double tap or its button. Use the URL as its `key`. */
export function ZoomPicture({ alt, style, className, ...picture }: ComponentProps<'img'>) {
  const { frame, isZoomed, toggle, style: zoomStyle } = useZoom({ fills: true });
  const press = usePress({ onDoubleTap: toggle });
  return (
    <div
      {...frame}
      onPointerDown={(event) => {
        frame.onPointerDown(event);
        // A surface that swipes to the next picture must not move with an enlarged one.
        if (isZoomed) event.stopPropagation();
      }}
      className="absolute inset-0 overflow-hidden"
    >
      <div {...press} className={cx('size-full', isZoomed ? 'cursor-grab active:cursor-grabbing' : 'cursor-zoom-in')}>
        <img
          {...picture}
          alt={alt}
          referrerPolicy="no-referrer"
          draggable={false}
          style={{ ...style, ...zoomStyle }}
          className={cx('size-full object-contain', className)}
        />
      </div>
      <IconButton
        label={isZoomed ? 'Zoom out' : 'Zoom in'}
        icon={isZoomed ? ZoomOut : ZoomIn}
        iconSize={20}
        variant="glass"
        onClick={() => toggle()}
        className="absolute right-2 bottom-2"
      />
    </div>
  );
}
