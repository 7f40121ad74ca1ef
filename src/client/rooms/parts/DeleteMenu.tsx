import { Ellipsis, Trash2 } from 'lucide-react';
import { IconButton, Menu } from '#/client/kit/index.ts';

/** For what is kept on the device: a scheduled room or a replay. */
export const DeleteMenu = ({ label, onDelete }: { label: string; onDelete(): void }) => (
  <Menu
    trigger={<IconButton label="More options" icon={Ellipsis} className="-mx-2" />}
    items={[{ label, icon: Trash2, danger: true, onSelect: onDelete }]}
  />
);
