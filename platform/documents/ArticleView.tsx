import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { ArticleViewProps } from './ArticleView.types';
import { readPageMessage } from './page/protocol';
import { articlePage } from './pages';
import { SealedPage, type SealedPageHandle } from './SealedPage';

/** Shows HTML of strangers, which its page cleans first. */
export function ArticleView({ html, look, height, onHeight }: ArticleViewProps) {
  const view = useRef<SealedPageHandle>(null);
  const [isReady, setReady] = useState(false);

  const { ground, text, scale } = look;
  const show = useEffectEvent(() => view.current?.tell({ html, look }));
  useEffect(() => {
    if (isReady) show();
  }, [isReady, html, ground, text, scale]);

  return (
    <SealedPage
      ref={view}
      page={articlePage()}
      style={{ height, backgroundColor: ground }}
      scrollEnabled={false}
      overScrollMode="never"
      onMissing={(error) => console.warn('[article]', error)}
      onMessage={(message) => {
        const news = readPageMessage(message);
        if (news?.type === 'ready') setReady(true);
        if (news?.type === 'height') onHeight(news.height);
      }}
    />
  );
}
