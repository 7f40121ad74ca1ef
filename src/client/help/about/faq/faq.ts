import { panelStore } from '#/client/common/settingsPanel.ts';

interface FaqState {
  faqSearchText: string;
  /** The name of the category that is being browsed. */
  faqCategory: string | null;
  /** The one article that is open. */
  expandedFaqKey: string | null;
}

export const faq = panelStore<FaqState>({ faqSearchText: '', faqCategory: null, expandedFaqKey: null });
