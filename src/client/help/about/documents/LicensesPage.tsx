/*
 * Lays out the licence page from `OPEN_SOURCE_LICENSES`: a header and a short explanation, then
 * one card per package in the order of the list, and the warranty disclaimer once at the end for
 * all of them. It has no props or state, so a package is added or changed in the list alone. With
 * an empty list the fixed cards remain.
 */
import { ExternalLink, Tag } from '#/client/kit/index.ts';
import { OPEN_SOURCE_LICENSES } from './licenses.ts';
import { CARD, DocumentHeader } from './parts.tsx';

/** From the MIT License, word for word. */
const DISCLAIMER =
  'The software is provided "as is", without warranty of any kind, express or implied, including but not limited to the warranties of merchantability, fitness for a particular purpose and noninfringement. In no event shall the authors or copyright holders be liable for any claim, damages or other liability, whether in an action of contract, tort or otherwise, arising from, out of or in connection with the software or the use or other dealings in the software.';

/**
 * A package's name is the React key of its card, so two entries must not share a name. The update
 * date in the header is fixed text and does not follow the list: whoever changes a package has to
 * change it here as well. The disclaimer is stored in normal case and put in capitals by its
 * style, which leaves the wording itself as it is.
 */
export function LicensesPage() {
  return (
    <article aria-label="OPEN SOURCE LICENSES" className="grid grid-cols-1 gap-3 pb-6 leading-relaxed text-pretty">
      <DocumentHeader badge="Open Source Software" title="OPEN SOURCE LICENSES" subtitle="Last Updated: July 10, 2026">
        <p>
          Kelumi is built with open-source software. We thank the developers and communities who write it, look after it and share it with
          everyone.
        </p>
      </DocumentHeader>

      <section className={CARD}>
        <h4 className="mb-2 font-extrabold text-amber">About Our Open Source Attributions</h4>
        <p>
          Open-source licences such as MIT, Apache 2.0 and BSD-3-Clause let anyone use the software and ask for its authors to be named.
          This page is our public attribution and notice for the outside software that is compiled into Kelumi or used by it. These packages
          include smaller ones, which keep their own licences.
        </p>
      </section>

      {OPEN_SOURCE_LICENSES.map(({ name, version, license, url, desc, copyright }) => (
        <section key={name} className={CARD}>
          <div className="flex items-start justify-between gap-3">
            <h4 className="min-w-0 font-bold text-white">{name}</h4>
            <Tag>{license}</Tag>
          </div>
          <p className="mt-1 text-sm text-muted">
            Version {version} • <ExternalLink href={url}>{url}</ExternalLink>
          </p>
          <p className="mt-3">{desc}</p>
          <p className="mt-3 font-mono text-xs text-muted italic">{copyright}</p>
        </section>
      ))}

      <section className={CARD}>
        <h4 className="mb-2 font-extrabold text-white">Standard License Warranty Disclaimer</h4>
        <p className="font-mono text-2xs text-muted uppercase">{DISCLAIMER}</p>
      </section>
    </article>
  );
}
