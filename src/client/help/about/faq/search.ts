import { FAQ_DATA, type FaqArticle } from './articles.ts';

export interface FaqMatch extends FaqArticle {
  category: string;
}

/** The articles whose question or text contains `text`, in any case. */
export function searchFaqArticles(text: string): FaqMatch[] {
  const wanted = text.trim().toLowerCase();
  return FAQ_DATA.flatMap(({ category, items }) =>
    items
      .filter(({ question, content }) => [question, ...content].some((part) => part.toLowerCase().includes(wanted)))
      .map((article) => ({ ...article, category })),
  );
}
