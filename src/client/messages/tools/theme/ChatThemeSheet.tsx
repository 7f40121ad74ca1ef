/*
 * Lets the user change the look of the chat in one sheet with four views: theme presets,
 * wallpapers, solid colors and bubble colors. The sheet itself remembers only which view is open;
 * the views receive setView to open the next one. The chosen wallpaper, bubble color and uploads
 * live in chatTheme.ts, where each view reads them with useChatTheme and changes them through the
 * select, add and remove functions. Those functions report whether the change was made, and a
 * success notice follows only if it was.
 */
import { Check, ChevronLeft, Image, ImagePlus, MessageCircle, Palette, RotateCcw, Trash2 } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { cx, IconButton, pickFiles, SettingRow, Sheet, useBackGesture } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';
import { shrinkPicture } from '../mediaFiles.ts';
import { WallpaperFill } from './ChatBackdrop.tsx';
import {
  addCustomWallpaper,
  removeCustomWallpaper,
  resetToDefault,
  selectBubbleColor,
  selectThemePreset,
  selectWallpaper,
  useChatTheme,
} from './chatTheme.ts';
import { BUBBLE_COLORS, type ChatWallpaper, PICTURE_WALLPAPERS, resolvePreset, SOLID_COLORS, THEME_PRESETS } from './themes.ts';

/**
 * All success notices of the sheet share one subject.
 */
const announce = (text: string) => notify(text, 'success', { subject: 'chat theme' });

/**
 * 12,582,912 bytes. A file of exactly this size still passes, as upload refuses only larger ones.
 * The notice there spells out 12MB and has to change together with this number.
 */
const MAX_UPLOAD_BYTES = 12 * 1024 * 1024;
const UPLOAD_SIDE = 1100;

type View = 'theme' | 'wallpaper' | 'bubble' | 'solid_colors';
/**
 * How many times goBack must run to reach the theme view: solid_colors goes to wallpaper and then
 * to theme, hence 2. Keep these numbers in step with goBack when a view is added.
 */
const STEPS_BACK = { theme: 0, wallpaper: 1, bubble: 1, solid_colors: 2 };
const TITLES: Record<View, string> = { theme: 'Chat theme', wallpaper: 'Wallpaper', bubble: 'Chat bubble', solid_colors: 'Set a color' };

/**
 * Shows one view at a time under a header of its own. That visible title is hidden from screen
 * readers because the Sheet already gets the same text as its title. The view is set back to
 * 'theme' in onClosed rather than onClose, so the next opening starts at the first view.
 */
export default function ChatThemeSheet({ isOpen, onClose }: { isOpen: boolean; onClose(): void }) {
  const [view, setView] = useState<View>('theme');
  const goBack = () => setView(view === 'solid_colors' ? 'wallpaper' : 'theme');
  // The first argument is false while the sheet is closed, 0 in the theme view, and otherwise the
  // number of steps left, so there is something to go back to only inside a deeper view.
  useBackGesture(isOpen && STEPS_BACK[view], goBack);
  return (
    <Sheet
      open={isOpen}
      onClose={onClose}
      onClosed={() => setView('theme')}
      title={TITLES[view]}
      titleHidden
      closeLabel="Close"
      header={
        <div className="-mt-1 -mb-1 flex h-12 items-center pr-8">
          {view !== 'theme' && <IconButton label="Back" icon={ChevronLeft} onClick={goBack} className="-ml-3" />}
          <span aria-hidden className="flex-1 text-lg font-extrabold text-white">
            {TITLES[view]}
          </span>
          {view === 'theme' && (
            <IconButton label="Reset to default theme" icon={RotateCcw} iconSize={19} variant="faint" onClick={resetToDefault} />
          )}
        </div>
      }
    >
      {view === 'theme' && <ThemeView onOpen={setView} />}
      {view === 'wallpaper' && <WallpaperView onOpen={setView} />}
      {view === 'bubble' && <BubbleView />}
      {view === 'solid_colors' && <WallpaperGrid title="Solid Backgrounds" wallpapers={SOLID_COLORS} className="grid-cols-3" />}
    </Sheet>
  );
}

const Heading = ({ children }: { children: string }) => <h3 className="mt-5 mb-2.5 text-sm font-bold text-soft first:mt-0">{children}</h3>;

/**
 * The children are drawn over the wallpaper but under the name; ThemeView uses them for its sample
 * bubbles.
 */
interface TileProps {
  name: string;
  wallpaper: ChatWallpaper;
  isActive: boolean;
  onSelect(): void;
  children?: ReactNode;
}

/**
 * A picture button for presets and wallpapers. WallpaperFill is positioned absolutely, so the
 * button has to stay relative, and the order of the elements decides what lies on top: wallpaper,
 * children, name, check mark. The check mark is hidden from screen readers, as aria-pressed
 * already tells the state.
 */
function Tile({ name, wallpaper, isActive, onSelect, children }: TileProps) {
  return (
    <button
      type="button"
      aria-pressed={isActive}
      onClick={onSelect}
      className={cx(
        'relative block aspect-3/4 w-full overflow-hidden rounded-card transition active:scale-97',
        isActive ? 'ring-2 ring-amber' : 'ring-1 ring-white/12',
      )}
    >
      <WallpaperFill wallpaper={wallpaper} />
      {children}
      <span className="shade-up absolute inset-x-0 bottom-0 truncate pt-4 pb-2 text-xs font-bold text-white">{name}</span>
      {isActive && (
        <span className="accent absolute top-1.5 right-1.5 grid size-5.5 place-items-center rounded-full">
          <Check aria-hidden size={14} strokeWidth={3.5} />
        </span>
      )}
    </button>
  );
}

/**
 * Offers the presets, which set wallpaper and bubble color together, and below them the two rows
 * that lead to changing each by itself.
 */
function ThemeView({ onOpen }: { onOpen(view: View): void }) {
  const { activeWallpaper, activeBubbleColor } = useChatTheme();
  return (
    <>
      <Heading>Themes</Heading>
      <div className="grid grid-cols-3 gap-3">
        {THEME_PRESETS.map((preset) => {
          // A preset counts as active only if both its parts are in use. After the user changes
          // just the wallpaper, its tile loses the mark, and another tile gets it only if that
          // preset has this very pair.
          const { wallpaper, bubbleColor } = resolvePreset(preset);
          return (
            <Tile
              key={preset.id}
              name={preset.name}
              wallpaper={wallpaper}
              isActive={wallpaper.id === activeWallpaper.id && bubbleColor.id === activeBubbleColor.id}
              onSelect={() => selectThemePreset(preset) && announce(`Theme applied: ${preset.name}`)}
            >
              <span className="absolute inset-0 flex flex-col gap-1.5 bg-black/25 px-2.5 pt-4">
                <span className="h-4.5 w-3/5 rounded-full rounded-bl-tail bg-raised ring-1 ring-white/12" />
                <span
                  className="h-4.5 w-3/5 self-end rounded-full rounded-br-tail ring-1 ring-white/12"
                  style={{ background: bubbleColor.bgHex }}
                />
              </span>
            </Tile>
          );
        })}
      </div>
      <p className="mt-3 text-sm text-muted">The chat bubble and wallpaper will both change.</p>
      <Heading>Customize</Heading>
      <div className="row-group">
        <SettingRow
          icon={MessageCircle}
          label="Chat bubble"
          value={
            <>
              {activeBubbleColor.name}
              <span
                className="ml-1.5 inline-block size-4 rounded-full align-text-bottom ring-1 ring-white/20 ring-inset"
                style={{ background: activeBubbleColor.bgHex }}
              />
            </>
          }
          onClick={() => onOpen('bubble')}
        />
        <SettingRow icon={Image} label="Wallpaper" value={activeWallpaper.name} onClick={() => onOpen('wallpaper')} />
      </div>
    </>
  );
}

/**
 * Leads to the solid colors, takes uploads and lists the picture wallpapers. The user's own
 * uploads get a section only once there is at least one.
 */
function WallpaperView({ onOpen }: { onOpen(view: View): void }) {
  const { customList } = useChatTheme();
  const [isReading, setIsReading] = useState(false);

  // Checks the picked file, shrinks it and adds it as a wallpaper. Each check ends the upload
  // before isReading is set, so a refused file never leaves the row disabled.
  const upload = async () => {
    const [file] = await pickFiles({ accept: 'image/*' });
    // Nothing was picked, which is no error, so it ends without a notice.
    if (!file) return;
    // The accept filter is only a hint to the file dialog, and a user can often choose other files
    // there, so the type is tested again. A file whose type the browser does not know has an empty
    // type and is refused too.
    if (!file.type.startsWith('image/')) return notify('Please select a valid image file', 'error');
    if (file.size > MAX_UPLOAD_BYTES) return notify('Image size must be under 12MB', 'error');
    // Disables the gallery row, so a second upload cannot start while this picture is being read.
    setIsReading(true);
    // A failure becomes undefined instead of an exception, so the next line runs in either case
    // and the row is enabled again.
    const url = await shrinkPicture(file, UPLOAD_SIDE, { opaque: true }).catch(() => undefined);
    setIsReading(false);
    // An unreadable picture is reported here. If the picture was read but addCustomWallpaper did
    // not accept it, this function shows nothing.
    if (!url) notify('Could not load image', 'error');
    else if (addCustomWallpaper(url, file.name)) announce('Wallpaper updated from gallery');
  };

  return (
    <>
      <div className="row-group">
        <SettingRow
          icon={ImagePlus}
          label="Choose from gallery"
          hint="Upload any photo from your device"
          disabled={isReading}
          onClick={upload}
        />
        <SettingRow icon={Palette} label="Set a color" hint="Solid dark & neutral canvases" onClick={() => onOpen('solid_colors')} />
      </div>
      <WallpaperGrid
        title="Default Wallpapers"
        wallpapers={PICTURE_WALLPAPERS}
        className="grid-cols-4 gap-x-2! max-[27.5rem]:[&_span]:text-2xs"
      />
      {customList.length > 0 && <WallpaperGrid title="Your Uploads" wallpapers={customList} className="grid-cols-3" />}
    </>
  );
}

/**
 * Used for the solid colors, the default pictures and the uploads alike; className sets the number
 * of columns. Only wallpapers marked isCustom get a delete button. It stands beside the Tile in
 * the list item, not inside it, because a button must not contain another button, and it sits at
 * the left since the check mark takes the right corner.
 */
function WallpaperGrid({ title, wallpapers, className }: { title: string; wallpapers: ChatWallpaper[]; className: string }) {
  const { activeWallpaper } = useChatTheme();
  return (
    <>
      <Heading>{title}</Heading>
      <ul className={cx('grid gap-3', className)}>
        {wallpapers.map((wallpaper) => (
          <li key={wallpaper.id} className="relative">
            <Tile
              name={wallpaper.name}
              wallpaper={wallpaper}
              isActive={wallpaper.id === activeWallpaper.id}
              onSelect={() => selectWallpaper(wallpaper) && announce(`Wallpaper set to ${wallpaper.name}`)}
            />
            {wallpaper.isCustom && (
              <IconButton
                label="Delete wallpaper"
                icon={Trash2}
                iconSize={16}
                variant="glass"
                onClick={() => removeCustomWallpaper(wallpaper.id) && announce('Uploaded wallpaper removed')}
                className="absolute top-1 left-1 size-9!"
              />
            )}
          </li>
        ))}
      </ul>
    </>
  );
}

/**
 * Applies a color as soon as it is tapped; there is no separate step to confirm. The textColor of
 * each color is used for the check mark, so it shows up on that background.
 */
function BubbleView() {
  const { activeBubbleColor } = useChatTheme();
  return (
    <>
      <p className="text-sm text-muted">Select a chat bubble accent color matching the dark, orange, and grey theme.</p>
      <div className="mt-5 grid grid-cols-3 gap-y-4">
        {BUBBLE_COLORS.map((color) => {
          // Compared by id, as in the other views, so the mark does not depend on the store
          // holding the same object as BUBBLE_COLORS.
          const isActive = color.id === activeBubbleColor.id;
          return (
            <button
              key={color.id}
              type="button"
              aria-pressed={isActive}
              onClick={() => selectBubbleColor(color) && announce(`Bubble color set to ${color.name}`)}
              className="flex flex-col items-center gap-2 rounded-card text-xs font-semibold transition active:scale-95"
            >
              <span
                className={cx(
                  'grid size-14 place-items-center rounded-full',
                  isActive ? 'ring-2 ring-amber ring-offset-3 ring-offset-panel' : 'ring-1 ring-white/15',
                )}
                style={{ background: color.bgHex, color: color.textColor }}
              >
                {isActive && <Check aria-hidden size={22} strokeWidth={3} />}
              </span>
              {color.name}
            </button>
          );
        })}
      </div>
    </>
  );
}
