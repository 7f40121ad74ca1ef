import { authorization, baseUrl } from '../apiRequest.ts';
import { UploadCancelled } from './keepTrying.ts';

/** Bytes sent so far, and all of them. */
export type UploadProgress = (sent: number, total: number) => void;

interface SentForm {
  ms: number;
  onProgress: UploadProgress;
  /** What to throw when no answer comes. */
  texts: { offline: string; late: string; cancelled: string };
}

interface FormAnswer {
  ok: boolean;
  status: number;
  statusText: string;
  body: string;
}

/** Posts a form and tells how far it is, which `fetch` cannot do. */
export function sendForm(path: string, form: FormData, { ms, onProgress, texts }: SentForm): Promise<FormAnswer> {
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
    xhr.ontimeout = () => reject(new Error(texts.late));
    xhr.onabort = () => reject(new UploadCancelled(texts.cancelled));
    xhr.send(form);
  });
}
