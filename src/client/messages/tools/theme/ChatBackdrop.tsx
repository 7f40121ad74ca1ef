import { useChatTheme } from './chatTheme.ts';
import type { ChatWallpaper } from './themes.ts';

/** Fills its positioned parent. */
export function WallpaperFill({ wallpaper }: { wallpaper: ChatWallpaper }) {
  if (wallpaper.isSolidColor) return <span className="absolute inset-0 bg-ground" style={{ backgroundColor: wallpaper.solidColor }} />;
  return <img src={wallpaper.url} alt="" draggable={false} className="pointer-events-none absolute inset-0 size-full object-cover" />;
}

/** The active wallpaper, darkened so that messages stay readable on any picture. */
export function ChatBackdrop() {
  const { activeWallpaper } = useChatTheme();
  return (
    <div aria-hidden className="pointer-events-none absolute inset-0 bg-ground">
      <WallpaperFill wallpaper={activeWallpaper} />
      <span className="absolute inset-0 bg-black/55" />
    </div>
  );
}
