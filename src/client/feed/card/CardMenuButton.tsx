import { Ellipsis } from 'lucide-react';
import { type ComponentProps, useState } from 'react';
import { IconButton, onDemand } from '#/client/kit/index.ts';
import type { CardMenuProps } from './CardMenu.tsx';

const CardMenu = onDemand(() => import('./CardMenu.tsx'));

interface CardMenuButtonProps extends Omit<ComponentProps<typeof IconButton>, 'icon'> {
  menu: Omit<CardMenuProps, 'trigger'>;
}

/** Opens the post's menu, which loads on the first click. */
export function CardMenuButton({ menu, ...button }: CardMenuButtonProps) {
  const [isLoaded, setIsLoaded] = useState(false);
  const trigger = (
    <IconButton
      {...button}
      icon={Ellipsis}
      aria-haspopup="menu"
      // Starts loading the menu before the click completes.
      onPointerDown={CardMenu.preload}
      onClick={() => isLoaded || CardMenu.whenLoaded(() => setIsLoaded(true))}
    />
  );
  return isLoaded ? <CardMenu {...menu} trigger={trigger} /> : trigger;
}
