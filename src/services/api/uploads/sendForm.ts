import { authorization, baseUrl } from '../apiRequest.ts';
import { UploadCancelled } from '../withRetries.ts';

/** Bytes sent so far, and the total. */
export type UploadProgress = (sent: number, total: number) => void;

/** For a connection that was lost, and for a server or gateway that failed. The same call then resumes the upload. */
export const CONNECTION_LOST = 'Connection lost. Your progress is kept; try again to resume.';
export const NOT_SAVED = 'Kelumi could not save the upload. Your progress is kept; try again to resume.';

interface SendOptions {
  timeoutMs: number;
  onProgress: UploadProgress;
}

interface FormResponse {
  ok: boolean;
  status: number;
  statusText: string;
  body: string;
}

/** Posts a form with XMLHttpRequest, because `fetch` does not report upload progress. */
export function sendForm(path: string, form: FormData, { timeoutMs, onProgress }: SendOptions): Promise<FormResponse> {
  return new Promise((resolve, reject) => {
    const xhr = new XMLHttpRequest();
    xhr.open('POST', baseUrl + path);
    for (const [name, value] of Object.entries(authorization())) xhr.setRequestHeader(name, value);
    xhr.timeout = timeoutMs;
    xhr.upload.onprogress = (event) => {
      if (event.lengthComputable) onProgress(event.loaded, event.total);
    };
    xhr.onload = () => {
      const { status, statusText, responseText: body } = xhr;
      resolve({ ok: status >= 200 && status < 300, status, statusText, body });
    };
    xhr.onerror = () => reject(new Error(CONNECTION_LOST));
    xhr.ontimeout = () => reject(new Error(CONNECTION_LOST));
    xhr.onabort = () => reject(new UploadCancelled('Media upload was cancelled.'));
    xhr.send(form);
  });
}
