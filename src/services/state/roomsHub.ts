import { createStore } from '../lib/index.ts';

/** The way into live rooms. The rooms themselves belong to their area, which loads when the hub first opens. */
export const roomsHub = createStore({ isOpen: false, wasOpened: false });

export const openRoomsHub = (): void => roomsHub.set({ isOpen: true, wasOpened: true });
export const closeRoomsHub = (): void => roomsHub.set({ isOpen: false });
