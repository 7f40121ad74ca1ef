/*
 * Finds out whether a newer Android package exists and offers it to the rest of the app. A
 * provider fetches a JSON manifest and turns it into an `UpdateCheckResult`, and its failures
 * become an ordinary result instead of an error. The service on top keeps the last result for ten
 * minutes, raises the `newerPackage` flag and tells subscribers when there is an update. All
 * callers of the exported instance share that cache and those subscribers.
 */
import { createEmitter, downloadFile, parseUrl } from '../lib/index.ts';
import { KELUMI_VERSION, KELUMI_VERSION_CODE, newerPackage } from './appVersion.ts';

const CACHE_TTL_MS = 600_000;

/** The remote description of the latest Android package. */
interface UpdateManifest {
  latestVersion?: string;
  versionCode?: number;
  /** Can be relative to the manifest. */
  apkUrl?: string;
  /** One item per line. */
  releaseNotes?: string;
  mandatory?: boolean;
}

export interface UpdateCheckResult {
  /** Whether there is a newer package to download. */
  hasUpdate: boolean;
  /** Whether the manifest could be read. */
  isConfigured: boolean;
  platform: string;
  currentVersion: string;
  currentVersionCode: number;
  latestVersion: string;
  latestVersionCode: number;
  releaseNotes: string;
  apkUrl: string;
  isMandatory: boolean;
  checkedAt: string;
  statusMessage?: string;
}

/** The native app injects the Capacitor global. */
export const platformName = (): string => (globalThis as { Capacitor?: { getPlatform?(): string } }).Capacitor?.getPlatform?.() ?? 'web';

/** The URL comes from another server and is opened on a click, so only https is allowed. */
const isHttpsUrl = (url: string): boolean => parseUrl(url)?.protocol === 'https:';

async function readManifest(manifestUrl: string): Promise<UpdateManifest> {
  // The changing `_t` value makes each URL unique, so a cache that ignores the request headers
  // still cannot answer with an old manifest. A URL that already has a query gets "&_t=", any
  // other "?_t=".
  const url = `${manifestUrl}${manifestUrl.includes('?') ? '&' : '?'}_t=${Date.now()}`;
  const response = await fetch(url, { headers: { 'Cache-Control': 'no-cache', Pragma: 'no-cache' } });
  if (!response.ok) throw new Error(`Manifest returned HTTP ${response.status}`);
  return response.json();
}

export class ManifestUpdateProvider {
  readonly #manifestUrl: string;

  constructor(manifestUrl = '') {
    this.#manifestUrl = manifestUrl.trim();
  }

  /**
   * Tells only that a URL was given. The result field of the same name also needs the manifest to
   * have been read.
   */
  isConfigured(): boolean {
    return this.#manifestUrl !== '';
  }

  /** Never rejects: an unreadable manifest counts as no update. */
  async checkForUpdate(currentVersionCode = KELUMI_VERSION_CODE, currentVersion = KELUMI_VERSION): Promise<UpdateCheckResult> {
    // Serves both as the answer when no manifest can be read and as the base that a successful
    // check overrides field by field.
    const unavailable: UpdateCheckResult = {
      hasUpdate: false,
      isConfigured: false,
      platform: platformName(),
      currentVersion,
      currentVersionCode,
      latestVersion: currentVersion,
      latestVersionCode: currentVersionCode,
      releaseNotes: '',
      apkUrl: '',
      isMandatory: false,
      checkedAt: new Date().toISOString(),
      statusMessage: 'Update checking is not currently available.',
    };
    if (!this.isConfigured()) return unavailable;
    try {
      const manifest = await readManifest(this.#manifestUrl);
      // The manifest's own URL may be relative to the page, so it is made absolute first; a
      // relative `apkUrl` can only be resolved against an absolute base.
      const manifestUrl = parseUrl(this.#manifestUrl, globalThis.location?.href)?.href;
      const apkPath = manifest.apkUrl?.trim();
      const apkUrl = (apkPath && parseUrl(apkPath, manifestUrl)?.href) || '';
      // An update needs both a higher version code and an https package URL. With version code 12
      // installed, a manifest with 12, or with 13 and an http link, gives `hasUpdate` false.
      return {
        ...unavailable,
        hasUpdate: (manifest.versionCode ?? 0) > currentVersionCode && isHttpsUrl(apkUrl),
        isConfigured: true,
        latestVersion: manifest.latestVersion || currentVersion,
        latestVersionCode: manifest.versionCode || currentVersionCode,
        releaseNotes: manifest.releaseNotes || 'Bug fixes and performance improvements.',
        apkUrl,
        isMandatory: Boolean(manifest.mandatory),
        checkedAt: new Date().toISOString(),
        statusMessage: undefined,
      };
    } catch {
      return unavailable;
    }
  }
}

type UpdateProvider = Pick<ManifestUpdateProvider, 'checkForUpdate'>;

/** Checks for updates of the Android app. */
export class UpdateService {
  readonly #provider: UpdateProvider;
  readonly #emitter = createEmitter<[result: UpdateCheckResult | null]>('[UpdateService] Listener error:');
  #lastResult: UpdateCheckResult | null = null;
  #lastCheckAt = 0;
  #isChecking = false;

  constructor(provider: UpdateProvider = new ManifestUpdateProvider(import.meta.env.VITE_UPDATE_MANIFEST_URL)) {
    this.#provider = provider;
  }

  /** Returns the cached result for ten minutes, unless `force` is set. */
  async checkForUpdates(force = false): Promise<UpdateCheckResult> {
    const startedAt = Date.now();
    const isFresh = !force && startedAt - this.#lastCheckAt < CACHE_TTL_MS;
    // While a check is running, even a forced call gets the previous result. If there is none yet,
    // the call goes on and starts a check of its own.
    if (this.#lastResult && (isFresh || this.#isChecking)) return this.#lastResult;
    this.#isChecking = true;
    try {
      const result = await this.#provider.checkForUpdate(KELUMI_VERSION_CODE, KELUMI_VERSION);
      this.#lastResult = result;
      // The ten minutes count from the start of the check. An "unavailable" result is cached like
      // any other, while a provider that rejects leaves the earlier result and time untouched.
      this.#lastCheckAt = startedAt;
      if (result.hasUpdate) {
        newerPackage.set({ isFound: true });
        this.#emitter.emit(result);
      }
      return result;
    } finally {
      this.#isChecking = false;
    }
  }

  async downloadAndInstallApk(url: string): Promise<boolean> {
    if (!isHttpsUrl(url)) {
      console.warn('[UpdateService] No APK URL provided.');
      return false;
    }
    try {
      // True means only that the download was triggered, not that it finished or that anything was
      // installed.
      downloadFile(url, 'kelumi-update.apk');
      return true;
    } catch (error) {
      console.error('[UpdateService] Failed to trigger APK download:', error);
      return false;
    }
  }

  /** Tells every subscriber to hide its update prompt. */
  dismissUpdate(): void {
    this.#emitter.emit(null);
  }

  subscribe(listener: (result: UpdateCheckResult | null) => void): () => void {
    // A new subscriber is given the last result too, even one without an update or one already
    // dismissed, because dismissing does not clear `#lastResult`.
    return this.#emitter.subscribe(listener, this.#lastResult ? [this.#lastResult] : undefined);
  }
}

export const updateService = new UpdateService();
