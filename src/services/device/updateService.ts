import { createAnnouncer, downloadFile, parseUrl } from '../lib/index.ts';

export const KELUMI_VERSION = '1.0.0';
/** Raised with every package of the Android app. */
export const KELUMI_VERSION_CODE = 1;
export const KELUMI_BUILD_DATE = '2026-08-21';

const RESULT_LIFE_MS = 600_000;

/** What the publisher of the Android package says about the newest one. Every field may be missing. */
interface UpdateManifest {
  latestVersion?: string;
  versionCode?: number;
  apkUrl?: string;
  /** One item on each line. */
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

/** The phone app puts its bridge into the page. */
const platformName = (): string => (globalThis as { Capacitor?: { getPlatform?(): string } }).Capacitor?.getPlatform?.() ?? 'web';

/** The address comes from another server and is opened on a press: nothing but a secure page of the web will do. */
const isPackageAddress = (address: string): boolean => parseUrl(address)?.protocol === 'https:';

async function readManifest(address: string): Promise<UpdateManifest> {
  const url = `${address}${address.includes('?') ? '&' : '?'}_t=${Date.now()}`;
  const response = await fetch(url, { headers: { 'Cache-Control': 'no-cache', Pragma: 'no-cache' } });
  if (!response.ok) throw new Error(`Manifest returned HTTP ${response.status}`);
  return response.json();
}

export class ManifestUpdateProvider {
  readonly #address: string;

  constructor(address = '') {
    this.#address = address.trim();
  }

  isConfigured(): boolean {
    return this.#address !== '';
  }

  /** Never fails: a manifest that cannot be read announces nothing. */
  async checkForUpdate(currentVersionCode = KELUMI_VERSION_CODE, currentVersion = KELUMI_VERSION): Promise<UpdateCheckResult> {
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
      const manifest = await readManifest(this.#address);
      const apkUrl = manifest.apkUrl?.trim() ?? '';
      return {
        ...unavailable,
        hasUpdate: (manifest.versionCode ?? 0) > currentVersionCode && isPackageAddress(apkUrl),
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

/** Finds newer packages of the Android app. */
export class UpdateService {
  #provider: UpdateProvider = new ManifestUpdateProvider(import.meta.env.VITE_UPDATE_MANIFEST_URL);
  readonly #announcer = createAnnouncer<[result: UpdateCheckResult | null]>('[UpdateService] Listener error:');
  #lastResult: UpdateCheckResult | null = null;
  #lastCheckAt = 0;
  #isChecking = false;

  /** Asks anew at most every ten minutes, unless it is forced. */
  async checkForUpdates(force = false): Promise<UpdateCheckResult> {
    const startedAt = Date.now();
    const isFresh = !force && startedAt - this.#lastCheckAt < RESULT_LIFE_MS;
    if (this.#lastResult && (isFresh || this.#isChecking)) return this.#lastResult;
    this.#isChecking = true;
    try {
      const result = await this.#provider.checkForUpdate(KELUMI_VERSION_CODE, KELUMI_VERSION);
      this.#lastResult = result;
      this.#lastCheckAt = startedAt;
      if (result.hasUpdate) this.#announcer.announce(result);
      return result;
    } finally {
      this.#isChecking = false;
    }
  }

  async downloadAndInstallApk(address: string): Promise<boolean> {
    if (!isPackageAddress(address)) {
      console.warn('[UpdateService] No APK URL provided.');
      return false;
    }
    try {
      downloadFile(address, 'kelumi-update.apk');
      return true;
    } catch (error) {
      console.error('[UpdateService] Failed to trigger APK download:', error);
      return false;
    }
  }

  /** Closes the offer wherever it is on screen. */
  dismissUpdate(): void {
    this.#announcer.announce(null);
  }

  getLastCheckResult(): UpdateCheckResult | null {
    return this.#lastResult;
  }

  subscribe(listener: (result: UpdateCheckResult | null) => void): () => void {
    return this.#announcer.subscribe(listener, this.#lastResult ? [this.#lastResult] : undefined);
  }

  setProvider(provider: UpdateProvider): void {
    this.#provider = provider;
  }
}

export const updateService = new UpdateService();
