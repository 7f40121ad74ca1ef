import type { ComponentType } from 'react';

/** Any drawing that takes a size: those of lucide-react and our own. */
export type Icon = ComponentType<{ size?: number | string; className?: string; 'aria-hidden'?: boolean }>;
