// The services that the server needs from its runtime. The edge platform provides them as bindings;
// `src/host/` and `localD1.ts` implement them for the standalone host.

export type SqlValue = string | number | null;
export type Row = Record<string, unknown>;

export interface QueryResult<T = Row> {
  results: T[];
  success: boolean;
  /** `changes` includes rows changed by triggers and cascades, so test it for zero, not for an exact count. */
  meta: { changes: number; rows_read?: number };
}

export interface PreparedStatement {
  bind(...values: (SqlValue | boolean)[]): PreparedStatement;
  first<T = Row>(): Promise<T | null>;
  all<T = Row>(): Promise<QueryResult<T>>;
  run<T = Row>(): Promise<QueryResult<T>>;
}

export interface BatchOptions {
  /**
   * False for frequent writes that nobody would miss, such as views: the standalone host then commits at once, but a power cut can
   * undo the last seconds. The edge platform ignores it.
   */
  waitForDisk?: boolean;
}

export interface DatabaseBinding {
  prepare(sql: string): PreparedStatement;
  /** Runs the statements in one transaction. A statement may test `changes()` of the previous one. */
  batch<T = Row>(statements: PreparedStatement[], options?: BatchOptions): Promise<QueryResult<T>[]>;
  exec(sql: string): Promise<unknown>;
}

export interface HttpMetadata {
  contentType?: string;
  cacheControl?: string;
}

export interface PutOptions {
  httpMetadata?: HttpMetadata;
  customMetadata?: Record<string, string>;
}

export interface StoredObject {
  key: string;
  size: number;
  httpEtag: string;
  writeHttpMetadata(headers: Headers): void;
}

export interface StoredObjectBody extends StoredObject {
  body: ReadableStream<Uint8Array>;
}

export interface UploadedPart {
  partNumber: number;
  etag: string;
}

export type ObjectBytes = ReadableStream<Uint8Array> | Uint8Array<ArrayBuffer> | ArrayBuffer | Blob | string;

export interface MultipartUpload {
  key: string;
  uploadId: string;
  uploadPart(partNumber: number, bytes: ObjectBytes): Promise<UploadedPart>;
  complete(parts: UploadedPart[]): Promise<StoredObject>;
  abort(): Promise<void>;
}

export interface MediaBucket {
  put(key: string, bytes: ObjectBytes, options?: PutOptions): Promise<StoredObject>;
  get(key: string, options?: { range?: { offset: number; length: number } }): Promise<StoredObjectBody | null>;
  head(key: string): Promise<StoredObject | null>;
  delete(key: string): Promise<void>;
  createMultipartUpload(key: string, options?: PutOptions): Promise<MultipartUpload>;
  resumeMultipartUpload(key: string, uploadId: string): MultipartUpload;
}

/** A realtime room. It handles `POST /publish` with an event and `GET /connect` with a WebSocket upgrade. */
export interface Room {
  fetch(request: Request): Promise<Response>;
}

export interface RoomNamespace {
  idFromName(name: string): unknown;
  get(id: unknown): Room;
}

export interface EmailQueueMessage {
  emailJobId: string;
  templateKey: string;
  recipientEmail: string;
  queuedAt: number;
}

export interface EmailQueue {
  send(message: EmailQueueMessage): Promise<void>;
}
