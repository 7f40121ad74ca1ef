/** Finds or creates a tag in the page's head by the value of one attribute. */
function headTag(name: 'meta' | 'link', attribute: string, value: string): Element {
  const existing = [...document.head.querySelectorAll(name)].find((tag) => tag.getAttribute(attribute) === value);
  if (existing) return existing;
  const tag = document.createElement(name);
  tag.setAttribute(attribute, value);
  document.head.append(tag);
  return tag;
}

function setHeadMeta(key: string, value: string, isProperty: boolean): void {
  headTag('meta', isProperty ? 'property' : 'name', key).setAttribute('content', value);
}

/** Sets the page's title, its description and the tags that link previews are made from. */
export function applyArticleSeo(title: string, description: string, url: string, imageUrl?: string): void {
  document.title = title;
  setHeadMeta('description', description, false);
  setHeadMeta('og:type', 'article', true);
  setHeadMeta('og:title', title, true);
  setHeadMeta('og:description', description, true);
  setHeadMeta('og:url', url, true);
  setHeadMeta('twitter:card', imageUrl ? 'summary_large_image' : 'summary', false);
  if (imageUrl) {
    setHeadMeta('og:image', imageUrl, true);
    setHeadMeta('twitter:image', imageUrl, false);
  }
  headTag('link', 'rel', 'canonical').setAttribute('href', url);
}

/** Returns a function that restores the head's current title and tags. */
export function rememberHead(): () => void {
  const { title } = document;
  const tags = () => [...document.head.querySelectorAll('meta, link[rel="canonical"]')];
  const before = new Map(tags().map((tag) => [tag, tag.cloneNode() as Element]));
  return () => {
    document.title = title;
    for (const tag of tags()) {
      const original = before.get(tag);
      if (!original) tag.remove();
      else if (!original.isEqualNode(tag)) tag.replaceWith(original);
    }
  };
}
