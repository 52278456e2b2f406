import { useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { ArticleView } from '@/platform/documents/ArticleView';

/** Reports within this time count together, so that the page doesn't jump while pictures come. */
const HEIGHT_THROTTLE_MS = 140;
const MIN_HEIGHT = 24;

/** The text and pictures of an article, at their full height. */
export function HtmlBody({ html }: { html: string }) {
  const { v9 } = useAppTheme().theme;
  const { fontScale } = useWindowDimensions();
  const [height, setHeight] = useState(0);
  const highest = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const reportHeight = (reported: number) => {
    if (reported < MIN_HEIGHT) return;
    highest.current = Math.max(highest.current, reported);
    if (timer.current) return;
    timer.current = setTimeout(() => {
      timer.current = undefined;
      setHeight(highest.current);
    }, HEIGHT_THROTTLE_MS);
  };
  const isReady = height > 0;
  return (
    <View style={styles.body}>
      {!isReady && <TextSkeleton lines={3} />}
      <View style={isReady ? undefined : styles.unseen}>
        <ArticleView
          html={html}
          look={{ ground: v9.bgCard, text: v9.textTitle, scale: String(fontScale) }}
          height={Math.max(1, height)}
          onHeight={reportHeight}
        />
      </View>
    </View>
  );
}

/** Grey lines in place of a text that is loading; the last line is shorter. */
export function TextSkeleton({ lines }: { lines: number }) {
  const { v9 } = useAppTheme().theme;
  return (
    <View aria-busy style={styles.lines}>
      {Array.from({ length: lines }, (_line, at) => (
        <View
          key={at}
          style={[
            styles.line,
            { backgroundColor: v9.bgField },
            at === lines - 1 && styles.lastLine,
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  body: { marginTop: 16 },
  unseen: { opacity: 0 },
  lines: { gap: 12, minHeight: 180 },
  line: { height: 14, borderRadius: 4 },
  lastLine: { width: '62%' },
});
