/*
 * Shows one sticker with actions to mark it as a favourite, add it to the pack or open the pack.
 * The sticker is first converted to a form that can be stored, and both saving actions work on
 * that form. Whether it is already saved is read live from the sticker store, so labels and icons
 * change right after a tap.
 */
import { Check, LayoutGrid, Pencil, Plus, Star } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { type Icon, SettingRow, Sheet } from '#/client/kit/index.ts';
import { notAvailable, notify, useStore } from '#/services/lib/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import { addCustomSticker, stickers, storableSticker, toggleFavorite } from './stickerStore.ts';

/**
 * The fill comes after the spread props, so it wins over one passed in.
 */
const FilledStar: Icon = (props) => <Star {...props} fill="currentColor" />;

interface StickerOptionsSheetProps {
  isOpen: boolean;
  stickerUrl: string;
  onClose(): void;
  onOpenStickerPack?(category: 'custom'): void;
}

/** Key it by `stickerUrl`. */
export default function StickerOptionsSheet({ isOpen, stickerUrl, onClose, onOpenStickerPack }: StickerOptionsSheetProps) {
  // Filled once the conversion resolves; until then both saving rows are disabled.
  const [storable, setStorable] = useState('');
  // Compared by the stored form and not by `stickerUrl`, because that form is what the actions
  // below put into the store.
  const isFavorite = useStore(stickers, ({ favorites }) => favorites.includes(storable));
  const isInPack = useStore(stickers, ({ custom }) => custom.includes(storable));

  // An effect event sees the current `isOpen` and `onClose` without making them dependencies, so
  // opening or closing does not repeat the conversion. If the sheet is already closed, a failure
  // stays silent.
  const onUnreadable = useEffectEvent(() => {
    if (!isOpen) return;
    notify('This cannot be saved as a sticker.', 'error');
    onClose();
  });
  // Nothing clears the old result when the URL changes, which is why a new URL needs a new key and
  // with it fresh state.
  useEffect(() => {
    storableSticker(stickerUrl).then(setStorable, () => onUnreadable());
  }, [stickerUrl]);

  const favorite = () => {
    triggerHaptic();
    // `isFavorite` still has its value from before the toggle, so true here means that the sticker
    // was just removed.
    if (toggleFavorite(storable)) notify(isFavorite ? 'Removed from Favorites' : 'Added to Favorites', 'gold', { subject: 'favorite' });
  };
  const addToPack = () => {
    triggerHaptic('send_msg');
    // A sticker already in the pack is only reported, not added a second time.
    if (isInPack) notify('Already in your sticker pack', 'gold');
    else if (addCustomSticker(storable)) notify('Added to sticker pack', 'gold');
  };
  // For the actions that lead away from the sheet. Saving does not use it, so the sheet stays open
  // and shows the new state.
  const closeAfter = (action: () => void) => {
    triggerHaptic();
    action();
    onClose();
  };

  return (
    <Sheet open={isOpen} onClose={onClose} title="Sticker options" titleHidden closeLabel="Close">
      <img src={stickerUrl} alt="Sticker" className="mx-auto mt-5 size-40 rounded-card object-contain" />
      <p className="mt-2 mb-4 text-center text-sm text-muted">Sticker 1 · Original</p>
      <div className="row-group">
        <SettingRow
          icon={isFavorite ? FilledStar : Star}
          label={isFavorite ? 'Remove from Favorites' : 'Add to Favorites'}
          disabled={!storable}
          onClick={favorite}
        />
        <SettingRow
          icon={isInPack ? Check : Plus}
          label={isInPack ? 'Saved in Sticker Pack' : 'Add to sticker pack'}
          disabled={!storable}
          onClick={addToPack}
        />
        <SettingRow icon={Pencil} label="Edit" onClick={() => closeAfter(notAvailable)} />
        {onOpenStickerPack && (
          <SettingRow icon={LayoutGrid} label="View sticker pack" onClick={() => closeAfter(() => onOpenStickerPack('custom'))} />
        )}
      </div>
    </Sheet>
  );
}
