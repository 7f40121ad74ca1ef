// @vitest-environment happy-dom
import { readFileSync } from 'node:fs';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { setIdentity } from '#/services/accountScope.ts';
import { publish as setAuthState } from '#/services/auth/authState.ts';
import { readLocalMedia } from '#/services/device/localMedia.ts';
import { toasts } from '#/services/lib/notify.ts';
import { homeFeed } from '#/services/state/homeFeed.ts';
import { navigation } from '#/services/state/navigation.ts';
import { openUploadWizard, overlays } from '#/services/state/overlays.ts';
import { publishing } from '#/services/state/publishing.ts';
import { errorResponse, fakeApi } from '#/services/testing/fakePage.ts';
import { buildPublishPayload, NO_DETAILS } from '../wizard/details/postDetails.ts';
import { importPickedFiles, openMediaLibrary } from '../wizard/media/importMedia.ts';
import { clearSelection, selection } from '../wizard/selection.ts';
import { publishPost } from './publishPost.ts';

const phone = vi.hoisted(() => ({ isAndroid: false, deleted: [] as string[] }));
vi.mock('#/services/device/nativePlugins.ts', () => ({
  isAndroidApp: () => phone.isAndroid,
  KelumiMediaPicker: {
    pickMedia: async () => ({ files: [{ name: 'no path' }, { filePath: '/picked', posterPath: '/poster', name: 'Trip.MOV' }] }),
    cleanupFiles: async ({ filePaths }: { filePaths: string[] }) => phone.deleted.push(...filePaths),
  },
  KelumiVideoOptimizer: {
    optimizeVideo: async ({ targetHeight }: { targetHeight: number }) => ({ optimized: true, filePath: `/${targetHeight}` }),
    cleanupOptimizedVideo: async ({ filePath }: { filePath: string }) => phone.deleted.push(filePath),
  },
}));
const loadVideo = vi.hoisted(() => vi.fn(() => Promise.reject(new Error('Only 9 frames in 8 seconds.'))));
vi.mock('../video/recordVideo.ts', () => ({ loadVideo, supportedFormat: () => 'video/mp4' }));
vi.mock('#/services/device/mediaPreparation.ts', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  canTranscodeVideo: () => true,
}));
// As in a browser that can open neither HEIC nor AVI, and draws no frames.
vi.mock('#/client/kit/media/captureFrame.ts', () => ({ captureFrame: async () => undefined }));
vi.mock('#/services/device/canOpenPicture.ts', () => ({
  canOpenPicture: async ({ name }: Partial<File>) => !name?.endsWith('.heic'),
}));
vi.mock('#/services/device/canOpenVideo.ts', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  canOpenVideo: async ({ name }: File) => !name.endsWith('.avi'),
}));

function signIn(userId: string): void {
  localStorage.setItem('kelumi_token', userId);
  setIdentity(userId, userId);
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Without it, uploads go through `fetch`.
  vi.stubGlobal('XMLHttpRequest', undefined);
  Object.assign(phone, { isAndroid: false, deleted: [] });
  clearSelection();
  publishing.reset();
  signIn('ada');
  openUploadWizard();
});

/** Returns the list of writes: each upload as "<index> <name>", and "create". `intercept` can replace a response. */
function serve(intercept: (step: string) => unknown = () => undefined): string[] {
  const steps: string[] = [];
  fakeApi(({ method, path, body }) => {
    if (method === 'GET') return intercept(path) ?? (path.startsWith('/api/') ? errorResponse(404, 'NOT_FOUND') : new Response(path));
    const step = body instanceof FormData ? `${body.get('index')} ${(body.get('file') as File).name}` : 'create';
    steps.push(step);
    return intercept(step) ?? { mediaUrl: `/media/${step.replace(' ', '-')}` };
  });
  return steps;
}

const pick = (...files: (string | File)[]) =>
  importPickedFiles(files.map((file) => (typeof file === 'string' ? new File([file], file) : file)));
const publish = () => publishPost(buildPublishPayload('post', selection.get().items, { ...NO_DETAILS, caption: 'Hello' }));
function outcome() {
  const { uploadStatus, uploadError } = publishing.get();
  return { text: uploadStatus || uploadError, isWizardOpen: overlays.get().isWizardOpen };
}

test('two taps make one post of at most ten items', async () => {
  const steps = serve();
  await pick(...Array.from({ length: 11 }, (_, index) => `${index}.png`));
  await Promise.all([publish(), publish()]);
  expect(steps).toEqual([...Array.from({ length: 10 }, (_, index) => `${index} ${index}.png`), 'create']);
  expect(outcome()).toEqual({ text: '', isWizardOpen: false });
});

test.each([
  ['a toast on Home', 'home', ['Your post is live on Kelumi.', undefined]],
  ['a banner that leads to it elsewhere', 'wallet', [undefined, 'Post published to feed']],
] as const)('a new post is announced once: by %s', async (_, tab, announced) => {
  serve((step) => void (step === 'create' && navigation.set({ tab })));
  await pick('a.png');
  toasts.reset();
  await publish();
  const { feedNotice, uploadStatus } = publishing.get();
  expect([toasts.get().list[0]?.text, feedNotice?.message, uploadStatus]).toEqual([...announced, '']);
});

test('a post that the server stored despite an error counts as published', async () => {
  serve((step) =>
    step === 'create' ? errorResponse(504, 'TIMEOUT') : step.includes('/post_') ? { id: step.split('/').at(-1) } : undefined,
  );
  await pick('a.png');
  await publish();
  expect(outcome()).toEqual({ text: 'POST UPLOADED SUCCESSFULLY', isWizardOpen: false });
  expect(homeFeed.get().posts[0]).toMatchObject({ caption: 'Hello', mediaUrls: ['/media/0-a.png'] });
});

test('a post that was stored by a failed request and then deleted is published as a new one', async () => {
  const replies = [errorResponse(503, 'BUSY'), { status: 'deleted', alreadyPublished: true }];
  const steps = serve((step) => (step === 'create' ? replies.shift() : undefined));
  await pick('a.png');
  for (let tap = 0; tap < 2; tap += 1) await publish();
  expect(outcome()).toEqual({ text: expect.stringMatching(/^You had deleted this post/), isWizardOpen: true });
  await publish();
  expect(steps).toEqual(['0 a.png', 'create', 'create', '0 a.png', 'create']);
});

test('a corrected caption that the server refuses is not shown as saved', async () => {
  const replies = [{ alreadyPublished: true }, errorResponse(503, 'BUSY')];
  serve((step) => {
    if (step === 'create') return replies.shift();
    return step.includes('/post_') ? { id: step.split('/').at(-1), post: { caption: 'Helo' } } : undefined;
  });
  await pick('a.png');
  await publish();
  await vi.waitFor(() => expect(toasts.get().list.some(({ kind }) => kind === 'error')).toBe(true));
  expect([replies, homeFeed.get().posts[0]?.caption]).toEqual([[], 'Helo']);
});

test.each([
  ['an account switch', () => signIn('obi'), { text: '', isWizardOpen: false }],
  ['a switch away and back', () => ['obi', 'ada'].forEach(signIn), { text: '', isWizardOpen: false }],
  ['a sign-in in another tab', () => localStorage.setItem('kelumi_token', 'obi'), { text: expect.stringContaining('sign-in changed') }],
])('after %s nothing more is sent, not even a retry', async (_, change, expected) => {
  const steps = serve(() => {
    change();
    return errorResponse(503, 'BUSY');
  });
  await pick('a.png', 'b.png');
  await Promise.all([publish(), vi.advanceTimersByTimeAsync(5000)]);
  expect(steps).toEqual(['0 a.png']);
  expect(outcome()).toMatchObject(expected);
  expect(publishing.get().upload).toBeNull();
});

test('the new token of a profile save does not stop a publish', async () => {
  const renewToken = (jti: string) => localStorage.setItem('kelumi_token', `head.${btoa(JSON.stringify({ sub: 'ada', jti }))}.signature`);
  renewToken('first');
  const steps = serve(renewToken);
  await pick('a.png');
  await publish();
  expect(steps).toEqual(['0 a.png', 'create']);
});

test('nothing is sent while this tab is still finding out whose token it holds', async () => {
  const steps = serve();
  await pick('a.png');
  setAuthState({ status: 'loading' });
  onTestFinished(() => setAuthState({ status: 'idle' }));
  await publish();
  expect([steps, outcome().isWizardOpen]).toEqual([[], true]);
});

test('files that cannot be opened are refused when they are chosen', async () => {
  await pick('a.png', 'b.heic', 'c.avi', 'd.mov');
  expect(selection.get().items.map(({ url }) => readLocalMedia(url).file?.name)).toEqual(['a.png', 'd.mov']);
  const refusals = toasts.get().list.filter(({ kind }) => kind === 'error');
  expect(refusals.map(({ text }) => text)).toEqual([expect.stringMatching(/^b.heic cannot/), expect.stringMatching(/^c.avi cannot/)]);
});

test('a video without a poster fails before anything is uploaded', async () => {
  const steps = serve();
  await pick('a.mov');
  await publish();
  expect(steps).toEqual([]);
  expect(outcome()).toEqual({ text: expect.stringMatching(/^Kelumi could not prepare/), isWizardOpen: true });
});

test('a video that this device is too slow to convert is uploaded as it is, and a retry does not convert again', async () => {
  loadVideo.mockClear();
  const replies = [errorResponse(413, 'TOO_LARGE')];
  const steps = serve((step) => (step === '1 b.mov' ? replies.shift() : undefined));
  await pick('a.png', new File([readFileSync('src/services/device/testing/hevc.mov')], 'b.mov'));
  await publish();
  expect(toasts.get().list.map(({ text }) => text)).toContain('Some people may not be able to play this video.');
  await publish();
  expect(steps).toEqual(['0 a.png', '1 b.mov', '1 b.mov', 'create']);
  expect(loadVideo).toHaveBeenCalledOnce();
});

test('a guest is asked to sign in and keeps the wizard', async () => {
  const steps = serve();
  setIdentity(null, null);
  await pick('a.png');
  await publish();
  expect([steps, toasts.get().list.at(-1)?.text, outcome().isWizardOpen]).toEqual([[], 'Sign in to publish.', true]);
});

test('after a lost connection, a retry continues with the item that failed', async () => {
  let isOnline = false;
  const steps = serve((step) => (step === '1 b.png' && !isOnline ? Promise.reject(new TypeError('Failed to fetch')) : undefined));
  await pick('a.png', 'b.png');
  await Promise.all([publish(), vi.advanceTimersByTimeAsync(5000)]);
  expect(outcome()).toEqual({ text: 'Connection lost. Your progress is kept; try again to resume.', isWizardOpen: true });
  isOnline = true;
  steps.length = 0;
  await publish();
  expect(steps).toEqual(['1 b.png', 'create']);
});

test('the Android app publishes before it adds the 480p copy, and deletes its temporary files when it no longer needs them', async () => {
  phone.isAndroid = true;
  const steps = serve();
  await openMediaLibrary();
  await publish();
  clearSelection();
  expect(steps).toEqual(['0 Trip.mp4', expect.stringMatching(/^10 /), 'create']);
  expect(phone.deleted).toEqual(['/720']);
  await vi.advanceTimersByTimeAsync(1000);
  expect(steps.at(-1)).toBe('0 Trip-480.mp4');
  expect(phone.deleted).toEqual(['/720', '/480', '/picked', '/poster']);
});

test('a post that an account switch stopped after it was sent is not created twice when its account returns', async () => {
  const { enterDraft } = await import('../wizard/draft.ts');
  const created: unknown[] = [];
  fakeApi(({ method, body }) => {
    if (method === 'GET') return errorResponse(404, 'NOT_FOUND');
    if (body instanceof FormData) return { mediaUrl: '/media/a' };
    created.push((body as { id: string }).id);
    if (created.length === 1) signIn('obi');
    return {};
  });
  await pick('a.png');
  await publish();
  signIn('ada');
  enterDraft(false);
  await publish();
  expect(created).toEqual([created[0], created[0]]);
});
