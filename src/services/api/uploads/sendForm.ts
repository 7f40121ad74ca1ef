import { authorization, baseUrl } from '../apiRequest.ts';
import { UploadCancelled } from './withRetries.ts';

/** Bytes sent so far, and the total. */
export type UploadProgress = (sent: number, total: number) => void;

interface SendOptions {
  ms: number;
  onProgress: UploadProgress;
  /** Error messages for when there is no response. */
  texts: { offline: string; timeout: string; cancelled: string };
}

interface FormResponse {
  ok: boolean;
  status: number;
  statusText: string;
  body: string;
}

/** Posts a form with XMLHttpRequest, because `fetch` does not report upload progress. */
export function sendForm(path: string, form: FormData, { ms, onProgress, texts }: SendOptions): Promise<FormResponse> {
  return new Promise((resolve, reject) => {
    const xhr = new XMLHttpRequest();
    xhr.open('POST', baseUrl + path);
    for (const [name, value] of Object.entries(authorization())) xhr.setRequestHeader(name, value);
    xhr.timeout = ms;
    xhr.upload.onprogress = (event) => {
      if (event.lengthComputable) onProgress(event.loaded, event.total);
    };
    xhr.onload = () => {
      const { status, statusText, responseText: body } = xhr;
      resolve({ ok: status >= 200 && status < 300, status, statusText, body });
    };
    xhr.onerror = () => reject(new Error(texts.offline));
    xhr.ontimeout = () => reject(new Error(texts.timeout));
    xhr.onabort = () => reject(new UploadCancelled(texts.cancelled));
    xhr.send(form);
  });
}
