/*
 * Plays the demo users by passing requests to the application's own HTTP handler inside this
 * process, without a server. A client is opened together with a fake payment provider and stops it
 * when disposed. Each person has to join first, which stores the id and token that later actions
 * look up. Nearly everything goes through one request helper that throws on a failed response, so
 * the first refused action ends its caller.
 */
import { readFileSync } from 'node:fs';
import { basename } from 'node:path';
import type { DatabaseBinding } from '../../src/server/bindings.ts';
import { newId } from '../../src/server/ids.ts';
import type { Fields } from '../../src/server/values.ts';
import { POSTER_INDEX } from '../../src/shared/postUploads.ts';
import type { EngagementSummary } from '../../src/shared/wire/comments.ts';
import type { WorkerEnv } from '../../src/worker/env.ts';
import { handleHttpRequest } from '../../src/worker/http.ts';
import { FUNDING_PRODUCT } from '../../src/worker/payments/deposits.ts';
import { startTestProvider } from '../../src/worker/testing/paymentProvider.ts';
import type { DemoMessage, DemoTip } from './messagesAndTips.ts';
import { type Handle, personOf } from './people.ts';
import type { DemoComment, DemoPost } from './posts.ts';

export const PASSWORD = 'kelumi-demo';
export const WALLET_PIN = '482915';

const shape = (videoWidth: number, videoHeight: number) => ({ videoWidth, videoHeight, aspectRatio: videoWidth / videoHeight });
const PICTURE = shape(600, 800);
const CLIP = { ...shape(324, 576), durationSeconds: 4 };
/**
 * The later spread replaces the width, height and ratio, and the duration of 4 seconds stays.
 */
const LANDSCAPE_CLIP = { ...CLIP, ...shape(576, 324) };
const LANDSCAPE_PATH = 'demo/danfo.mp4';

export type DemoEnv = WorkerEnv & { DB: DatabaseBinding };

const isClip = (path: string) => path.endsWith('.mp4');

/**
 * Paths are relative to the public folder of the working directory. Passing undefined as the type
 * selects the default by file extension, which the callers for comments and messages rely on.
 */
function fileOf(path: string, type = isClip(path) ? 'video/mp4' : path.endsWith('.gif') ? 'image/gif' : 'image/jpeg'): File {
  return new File([readFileSync(`public/${path}`)], basename(path), { type });
}

/** A relative URL, which works on whatever host and port the server later runs. */
const mediaUrl = (key: unknown) => `/api/posts/media/${key}`;

/** Performs the demo users' actions through the real API. */
export class DemoClient implements AsyncDisposable {
  readonly #env: DemoEnv;
  readonly #provider: Awaited<ReturnType<typeof startTestProvider>>;
  /**
   * Filled by join. Both the Authorization header and the ids in request bodies come from here.
   */
  readonly #accounts = new Map<Handle, { id: string; token: string }>();

  /**
   * Private because the provider has to be started asynchronously first, which open does.
   */
  private constructor(env: DemoEnv, provider: Awaited<ReturnType<typeof startTestProvider>>) {
    // The provider's settings are spread last, so they replace any payment settings of the caller.
    this.#env = { ...env, ...provider.settings };
    this.#provider = provider;
  }

  /** Payments go through a local fake provider, so that every balance is backed by ledger rows. */
  static async open(env: DemoEnv): Promise<DemoClient> {
    return new DemoClient(env, await startTestProvider());
  }

  async [Symbol.asyncDispose](): Promise<void> {
    await this.#provider.stop();
  }

  /**
   * Takes the method and path as one line, such as "GET /api/wallet", and returns the data of the
   * answer. Without an actor the request carries no token, as for a guest.
   */
  async #api(line: string, actor?: Handle, body?: Fields | FormData | string, headers: Record<string, string> = {}): Promise<Fields> {
    const [method = 'GET', path = '/'] = line.split(' ');
    const sent = new Headers(headers);
    if (actor) sent.set('Authorization', `Bearer ${this.#accounts.get(actor)?.token}`);
    // Only plain objects are encoded. A form must stay as it is, so that Request can set its
    // multipart boundary, and a string is the finished body of a payment event, which encoding
    // would wrap in quotes.
    const payload = typeof body === 'object' && !(body instanceof FormData) ? JSON.stringify(body) : body;
    const response = await handleHttpRequest(new Request(`http://localhost${path}`, { method, headers: sent, body: payload }), this.#env);
    // The body is read before the status is checked, because a failed response carries its message
    // there.
    const { data, error } = (await response.json()) as { data: Fields; error?: { message: string } };
    if (!response.ok) throw new Error(`${actor ?? 'A guest'} could not ${line}: ${error?.message}`);
    return data;
  }

  #idOf(handle: Handle): string {
    const account = this.#accounts.get(handle);
    if (!account) throw new Error(`${handle} has not joined yet.`);
    return account.id;
  }

  /**
   * Registers the person and completes the profile. Only the first of the person's deposits is
   * made here; the others are left to the caller, through deposit.
   */
  async join(handle: Handle): Promise<void> {
    const { name, gender, birthDate, location, bio, mood, interests, category, plan, style, deposits } = personOf(handle);
    const picture = readFileSync(`public/avatars/${handle}.jpg`, 'base64');
    const { token, user } = await this.#api('POST /api/auth/register', undefined, {
      username: handle,
      password: PASSWORD,
      name,
      callName: name.split(' ')[0],
      email: `${handle}@people.example`,
      avatar_url: `data:image/jpeg;base64,${picture}`,
      gender,
      birth_date: birthDate,
      location,
      bio,
      mood,
      interests,
      futureDirection: ['I want to earn from my content'],
    });
    // Has to come before the calls below, which sign themselves with this token.
    this.#accounts.set(handle, { id: String((user as Fields).id), token: String(token) });
    await this.#api('PUT /api/auth/onboarding', handle, { step: 'completed' });
    await this.#api('POST /api/wallet/pin/setup', handle, { pin: WALLET_PIN, confirmPin: WALLET_PIN });
    if (deposits[0]) await this.deposit(handle, deposits[0]);
    if (plan) await this.#buyPlan(handle, ...plan);
    // A person without a style gets no look, and spreading undefined below adds nothing, so only
    // the category is sent.
    const look = style && { ...style, bannerUrl: await this.#upload(handle, style.banner, `post_profile_header_banner_${handle}`, 0) };
    await this.#api('PUT /api/auth/profile', handle, { category, ...look });
  }

  /**
   * Reports a successful payment the way the provider would, through the webhook. The amount is in
   * kobo: 5,000 naira are sent as 500000. The webhook can answer without processing the event,
   * which would leave the balance or plan unchanged, so that is an error too.
   */
  async #pay(reference: unknown, naira: number, metadata: Fields): Promise<void> {
    const payment = { reference, status: 'success', amount: naira * 100, currency: 'NGN', metadata };
    const { body, headers } = await this.#provider.paystackEvent('charge.success', payment);
    const { processed } = await this.#api('POST /api/webhooks/paystack', undefined, body, headers);
    if (!processed) throw new Error(`The payment ${reference} was not processed.`);
  }

  /**
   * The reference from the first call ties the two steps together, and is sent both as the
   * payment's own and in its metadata.
   */
  async deposit(handle: Handle, amountNaira: number): Promise<void> {
    const { reference } = await this.#api('POST /api/wallet/fund/initialize', handle, { amountNaira, provider: 'paystack' });
    await this.#pay(reference, amountNaira, { product: FUNDING_PRODUCT, userId: this.#idOf(handle), internalReference: reference });
  }

  /** The API settles plan payments but has no checkout for them yet, so the pending payment is inserted directly. */
  async #buyPlan(handle: Handle, productType: string, planId: string, naira: number): Promise<void> {
    // The same reference, plan and amount go into the pending row and the payment event. The row
    // has to be there first, because the event settles it.
    const reference = newId('subc');
    const userId = this.#idOf(handle);
    await this.#env.DB.prepare(
      'INSERT INTO kelumi_subscription_payments (reference, user_id, product_type, plan_id, amount_kobo, created_at) VALUES (?, ?, ?, ?, ?, ?)',
    )
      .bind(reference, userId, productType, planId, naira * 100, Date.now())
      .run();
    await this.#pay(reference, naira, { product: 'kelumi_platform_subscription', userId, productType, planId });
  }

  async follow(actor: Handle, target: Handle): Promise<void> {
    await this.#api(`POST /api/social/${target}/follow`, actor);
  }

  async #upload(by: Handle, path: string, postId: string, index: number): Promise<string> {
    const form = new FormData();
    form.set('postId', postId);
    form.set('index', String(index));
    form.set('file', fileOf(path));
    const { key } = await this.#api('POST /api/posts/upload', by, form);
    return mediaUrl(key);
  }

  async publish(post: DemoPost): Promise<string> {
    const { by, caption, media, reel, seriesInfo, category, location, priceNaira, poll } = post;
    // The id is made here and not by the server, because the files are uploaded before the post
    // exists and each upload names its post.
    const id = newId(reel ? 'reel' : 'post');
    // The first file decides the media type, the shape and whether there is a poster. For a clip,
    // the poster is the picture of the same name, so a.mp4 needs a.jpg beside it. A post without
    // media is described as a picture.
    const [first = ''] = media;
    // The uploads run at the same time, but Promise.all returns the URLs in the order of the
    // files.
    const mediaUrls = await Promise.all(media.map((path, index) => this.#upload(by, path, id, index)));
    await this.#api('POST /api/posts', by, {
      id,
      postType: reel ? 'reel' : 'feed',
      caption,
      mediaUrls,
      mediaType: isClip(first) ? 'video' : 'image',
      posterUrl: isClip(first) ? await this.#upload(by, first.replace('.mp4', '.jpg'), id, POSTER_INDEX) : undefined,
      ...(first === LANDSCAPE_PATH ? LANDSCAPE_CLIP : isClip(first) ? CLIP : PICTURE),
      categories: reel ?? (category ? [category] : []),
      category,
      seriesInfo,
      location,
      poll: poll && { question: poll.question, options: poll.options },
      isEcommerce: priceNaira !== undefined,
      ecommercePrice: priceNaira,
      allowSoundReuse: reel !== undefined && isClip(first),
    });
    return id;
  }

  /**
   * An undefined actor engages as a guest. The returned summary includes the comments, from which
   * comment takes its result.
   */
  async engage(postId: string, actor: Handle | undefined, action: string, fields: Fields): Promise<EngagementSummary> {
    return (await this.#api(`POST /api/posts/${postId}/engagement`, actor, { action, ...fields })) as unknown as EngagementSummary;
  }

  async comment(postId: string, { by, text, file }: DemoComment, parentId?: string): Promise<string> {
    let attachment: Fields = {};
    if (file) {
      const form = new FormData();
      form.set('postId', postId);
      // A clip is attached as a voice note: the same .mp4 is labelled as audio here and goes to
      // the audio endpoint.
      form.set('file', fileOf(file, isClip(file) ? 'audio/mp4' : undefined));
      const { key, mediaType } = await this.#api(`POST /api/posts/comment-${isClip(file) ? 'audio' : 'media'}/upload`, by, form);
      attachment = isClip(file) ? { audioUrl: mediaUrl(key), audioDuration: '0:04' } : { mediaUrl: mediaUrl(key), mediaType };
    }
    const { comments } = await this.engage(postId, by, 'comment', { text, parentId, ...attachment });
    // Takes the last comment in the list to be the new one. Callers can pass this id as parentId
    // to reply to it.
    return comments.at(-1)?.id ?? '';
  }

  async vote(postId: string, actor: Handle, optionIndex: number): Promise<void> {
    await this.#api(`POST /api/posts/${postId}/poll`, actor, { optionIndex });
  }

  /**
   * Both people must have joined: the sender for the token, the receiver for the id.
   */
  async tip({ from, to, naira, note }: DemoTip): Promise<void> {
    await this.#api('POST /api/wallet/tip', from, { creatorId: this.#idOf(to), amountNaira: naira, narration: note, pin: WALLET_PIN });
  }

  /** Sends a message, after marking the thread as read like a real client. */
  async write({ by, text, file, reaction }: DemoMessage, partner: Handle): Promise<void> {
    // Addresses the conversation by the partner's user id and gets back its own id, which the
    // later paths use.
    const { id } = await this.#api(`POST /api/messages/conversations/${this.#idOf(partner)}`, by);
    const thread = `/api/messages/conversations/${id}`;
    await this.#api(`GET ${thread}/messages`, by);
    let attachment: Fields = {};
    if (file) {
      const kind = isClip(file)
        ? { type: 'voice', mediaType: 'audio' }
        : { type: file.endsWith('.gif') ? 'gif' : 'image', mediaType: 'image' };
      const form = new FormData();
      form.set('file', fileOf(file, isClip(file) ? 'audio/mp4' : undefined));
      // This name hides the function mediaUrl above: here the answer already holds a URL, not a
      // key.
      const { mediaUrl } = await this.#api(`POST ${thread}/media`, by, form);
      attachment = { ...kind, mediaUrl };
    }
    const message = await this.#api(`POST ${thread}/messages`, by, { text, ...attachment });
    if (!reaction) return;
    // The reaction comes from the partner, who therefore opens the thread first, like the sender
    // did.
    await this.#api(`GET ${thread}/messages`, partner);
    await this.#api(`POST /api/messages/messages/${message.id}/reactions`, partner, { reaction });
  }

  async readNotifications(actor: Handle): Promise<void> {
    await this.#api('POST /api/notifications/read-all', actor);
  }
}
