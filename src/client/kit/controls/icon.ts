import type { ComponentType } from 'react';

/** An icon component, from lucide-react or our own. */
export type Icon = ComponentType<{ size?: number | string; className?: string; 'aria-hidden'?: boolean }>;
