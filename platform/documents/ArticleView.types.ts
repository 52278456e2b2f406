import type { ShownArticle } from './page/protocol';

export interface ArticleViewProps extends ShownArticle {
  /** In px; as high as the page has to be to show all of it. */
  height: number;
  onHeight(height: number): void;
}
