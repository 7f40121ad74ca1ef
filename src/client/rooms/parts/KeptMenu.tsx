import { Ellipsis, Radio, Trash2 } from 'lucide-react';
import { IconButton, Menu } from '#/client/kit/index.ts';

interface KeptMenuProps {
  deleteLabel: string;
  onDelete(): void;
  /** Offered for a scheduled room. */
  onStart?(): void;
}

/** For what is kept on the device: a scheduled room or a replay. */
export const KeptMenu = ({ deleteLabel, onDelete, onStart }: KeptMenuProps) => (
  <Menu
    trigger={<IconButton label="More options" icon={Ellipsis} className="-mx-2" />}
    items={[
      ...(onStart ? [{ label: 'Start Now', icon: Radio, onSelect: onStart }] : []),
      { label: deleteLabel, icon: Trash2, danger: true, onSelect: onDelete },
    ]}
  />
);
