import { beforeEach, expect, test, vi } from 'vitest';
import type { ChatDialogue } from '../chatDialogue.ts';
import { fakeApi, fakePage } from '../testing/fakePage.ts';
import { post } from '../testing/posts.ts';

const creator = (name: string) => post(name).creator;

beforeEach(() => {
  vi.resetModules();
  fakePage();
  fakeApi(() => []);
});

async function load() {
  const { setIdentity } = await import('../accountScope.ts');
  return { setIdentity, ...(await import('./navigation.ts')), ...(await import('./onboarding.ts')) };
}

test('members-only tabs redirect guests to Home with the sign-up sheet, also after a sign-out', async () => {
  const { navigation, onboarding, openTab, setIdentity } = await load();
  setIdentity(null, null);
  openTab('growth');
  expect(onboarding.get().isSheetOpen).toBe(false);
  openTab('wallet');
  expect([navigation.get().tab, onboarding.get().isSheetOpen]).toEqual(['home', true]);

  setIdentity('usr_ada', 'usr_ada');
  openTab('messages');
  expect(navigation.get().tab).toBe('messages');
  setIdentity(null, null);
  expect(navigation.get().tab).toBe('home');
});

test('a tab opened before the identity is known is redirected only for guests', async () => {
  for (const [user, tab, isOpen] of [
    ['usr_ada', 'wallet', true],
    [null, 'home', false],
  ] as const) {
    vi.resetModules();
    const { navigation, onboarding, openTab, setIdentity, toggleNotifications } = await load();
    openTab('wallet');
    toggleNotifications();
    expect(onboarding.get().isSheetOpen).toBe(false);
    setIdentity(user, user);
    expect(navigation.get()).toMatchObject({ tab, areNotificationsOpen: isOpen });
    expect(onboarding.get().isSheetOpen).toBe(!isOpen);
  }
});

test('closing a profile goes back through the previous profiles, stores and reels', async () => {
  const { goBack, navigation, openCreatorStore, openProfile, openReels, setIdentity } = await load();
  setIdentity('usr_chidi', 'usr_chidi');
  const location = () => {
    const { tab, profileTarget, storeCreator } = navigation.get();
    return [tab, (tab === 'store' ? storeCreator : profileTarget)?.id];
  };
  openReels('reel_1');
  openProfile(creator('ada'));
  openReels('reel_2');
  openCreatorStore(creator('ada'));
  const bola = creator('bola');
  // A double tap.
  openProfile(bola);
  openProfile(bola);
  openCreatorStore(bola);
  goBack();
  expect(location()).toEqual(['profile', 'author of bola']);
  goBack();
  expect(location()).toEqual(['store', 'author of ada']);
  goBack();
  expect(location()).toEqual(['reels', undefined]);
  goBack();
  expect(location()).toEqual(['profile', 'author of ada']);
  goBack();
  expect(location()).toEqual(['reels', undefined]);
  goBack();
  expect(location()).toEqual(['home', undefined]);
});

test('a tab that another screen opened leads back to it, and one from the bottom bar to Home', async () => {
  const { goBack, navigation, openProfile, openTab, openTabAfresh, setIdentity, noteOpenChat } = await load();
  setIdentity('usr_ada', 'usr_ada');
  const places = () => {
    const visited = [];
    for (; navigation.get().places.length > 0; goBack()) {
      const { tab, profileTarget, openChat } = navigation.get();
      visited.push([tab, profileTarget?.id ?? openChat?.name].join(' ').trim());
    }
    return [...visited, navigation.get().tab];
  };
  openTab('messages');
  noteOpenChat({ id: 'chat_1', name: 'Bola' } as ChatDialogue);
  openProfile(creator('bola'));
  openTab('store');
  expect(places()).toEqual(['store', 'profile author of bola', 'messages Bola', 'home']);

  openTab('wallet');
  openTab('growth');
  openTab('wallet');
  expect(places()).toEqual(['wallet', 'home']);

  openTab('wallet');
  openTabAfresh('messages');
  expect(places()).toEqual(['messages', 'home']);

  openTabAfresh('messages');
  openTab('home');
  expect(places()).toEqual(['home']);
});

test('Back finds a profile as it was left, and another profile opens at its start', async () => {
  const { goBack, navigation, noteProfileSection, openProfile } = await load();
  openProfile(creator('ada'));
  noteProfileSection('comments');
  Object.assign(window, { scrollY: 500 });
  openProfile(creator('bola'));
  expect(navigation.get()).toMatchObject({ profileSection: null, scrollTop: 0 });
  goBack();
  expect(navigation.get()).toMatchObject({ profileSection: 'comments', scrollTop: 500 });
});

test('an account change clears the open profile and reel', async () => {
  const { navigation, openProfile, openReels, setIdentity } = await load();
  openReels('reel_1');
  openProfile(creator('ada'));
  setIdentity('usr_bola', 'usr_bola');
  expect(navigation.get()).toMatchObject({ profileTarget: null, initialReel: null });
});

test('the header and bottom bar hide for stories, videos and conversations', async () => {
  const { isBottomBarShown, isHeaderShown, navigation } = await load();
  const chrome = (change: object) => {
    const state = { ...navigation.get(), ...change };
    return [isHeaderShown(state), isBottomBarShown(state)];
  };
  expect(chrome({})).toEqual([true, true]);
  expect(chrome({ tab: 'reels' })).toEqual([false, true]);
  expect(chrome({ isViewingStories: true })).toEqual([false, false]);
  expect(chrome({ isLightVideoOpen: true })).toEqual([true, false]);
  expect(chrome({ tab: 'messages', openChat: {} })).toEqual([false, false]);
  expect(chrome({ tab: 'games', openChat: {} })).toEqual([true, true]);
});
