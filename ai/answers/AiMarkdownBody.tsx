/*
 * Draws the Markdown text of an answer as native views. The text goes through a parser that lives
 * as long as the mounted body, then, while the answer grows, through closeOpenBold, and the
 * resulting blocks are drawn one by one. Growing stays cheap because the parser hands back
 * unchanged blocks as the same objects and aiStylesFor gives the same record for the same theme,
 * so the memoized Block can skip them; a copy of either would undo this.
 */
import { memo, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { aiStylesFor, type AiStyles } from './aiStyles';
import { openDestination } from './openDestination';
import { createIncrementalMarkdownParser, closeOpenBold, type AiMarkdownBlock } from './markdown';
import type { AiMarkdownInline } from './markdownInlines';
import { parseTokenTable } from './tokenTable';
import { resolveMenuPath } from './menuPaths';

interface AiMarkdownBodyProps {
  content: string;
  isGrowing?: boolean;
}

/** An answer with its Markdown formatting, also while it is still coming in. */
export function AiMarkdownBody({ content, isGrowing }: AiMarkdownBodyProps) {
  const styles = aiStylesFor(useAppTheme().theme);
  // React calls the function passed to useState once, at mounting, so the parser keeps its memory
  // of the last text between renders. A parser made in each render would start from nothing and
  // give new objects for every block.
  const [read] = useState(createIncrementalMarkdownParser);
  const known = read(content);
  // Replaces at most the last block, so those before it keep their identity. 'a **bo' shows as 'a
  // ' and a bold 'bo'; once the answer is complete, marks left open stand as written.
  const blocks = isGrowing ? closeOpenBold(known) : known;
  // Text without words for a block, such as a lone '>', gives no blocks and is shown as it came.
  if (blocks.length === 0) return <Text style={styles.answer}>{content}</Text>;
  // The key joins kind and position: a paragraph0 that turns out to be table0 is mounted anew,
  // while a block that merely gets longer keeps its view.
  return (
    <View style={styles.body}>
      {blocks.map((block, at) => (
        <Block key={`${block.kind}${at}`} block={block} styles={styles} />
      ))}
    </View>
  );
}

interface BlockProps {
  block: AiMarkdownBlock;
  styles: AiStyles;
}

/** Finished blocks aren't rendered again while the end grows. */
const Block = memo(function Block({ block, styles }: BlockProps) {
  switch (block.kind) {
    case 'hr':
      return <View style={styles.rule} />;
    case 'code':
      return (
        <View style={styles.code}>
          {block.language ? (
            <Text style={styles.codeLanguage}>{block.language.toLowerCase()}</Text>
          ) : null}
          <ScrollView horizontal>
            <Text selectable style={styles.codeText}>
              {block.text}
            </Text>
          </ScrollView>
        </View>
      );
    case 'table':
      return <AiMarkdownTable block={block} styles={styles} />;
    case 'quote':
      return (
        <View style={styles.quote}>
          <Text style={styles.quoteText}>{renderInlines(block.inlines, styles)}</Text>
        </View>
      );
    // Each item is a block of its own, so the number comes from the text and not from counting:
    // '007. x' shows '7. '.
    case 'list':
    case 'ordered_list':
      return (
        <View style={styles.item}>
          <Text style={styles.marker}>{'index' in block ? `${block.index}. ` : '• '}</Text>
          <Text style={styles.itemText}>{renderInlines(block.inlines, styles)}</Text>
        </View>
      );
    case 'heading':
      return (
        <Text role="heading" style={styles.heading}>
          {renderInlines(block.inlines, styles)}
        </Text>
      );
    case 'paragraph':
      return <Text style={styles.answer}>{renderInlines(block.inlines, styles)}</Text>;
  }
});

/**
 * Plain runs come back as bare strings, so the result has to stand inside a Text, whose style the
 * runs take on.
 */
const renderInlines = (inlines: readonly AiMarkdownInline[], styles: AiStyles) =>
  inlines.map(({ text, kind }, at) => {
    if (!kind) return text;
    // Bold words may name a place in the menus; those that resolve to one become a link to it.
    const page = kind === 'bold' ? resolveMenuPath(text) : undefined;
    if (page) {
      return (
        <Text key={at} role="link" onPress={() => openDestination(page)} style={styles.way}>
          {text}
        </Text>
      );
    }
    // For bold and italic the kind is also the name of the style, so a new kind needs a style of
    // the same name or a case here.
    return (
      <Text key={at} style={kind === 'code' ? styles.inlineCode : styles[kind]}>
        {kind === 'code' ? ` ${text} ` : text}
      </Text>
    );
  });

interface TableProps {
  block: Extract<AiMarkdownBlock, { kind: 'table' }>;
  styles: AiStyles;
}

/** Holdings as a list of tokens; any other table line by line: a phone is too narrow for columns. */
function AiMarkdownTable({ block: { headers, rows }, styles }: TableProps) {
  // Without tokens the table falls back to its rows, leaving out headers and empty cells: 'A', '',
  // '5' reads 'A · 5'.
  const tokens = parseTokenTable(headers, rows);
  if (!tokens) {
    return (
      <View style={styles.lines}>
        {rows.map((row, at) => (
          <Text key={at} style={styles.answer}>
            {row.filter(Boolean).join(' · ')}
          </Text>
        ))}
      </View>
    );
  }
  return (
    <View style={styles.tokens}>
      {tokens.map(({ title, about, value }, at) => (
        <View key={at} style={[styles.token, at > 0 && styles.tokenNext]}>
          <View style={styles.tokenTexts}>
            <Text numberOfLines={1} style={styles.tokenTitle}>
              {title}
            </Text>
            {about ? (
              <Text numberOfLines={1} style={styles.tokenAbout}>
                {about}
              </Text>
            ) : null}
          </View>
          {value ? (
            <Text numberOfLines={1} style={styles.tokenValue}>
              {value}
            </Text>
          ) : null}
        </View>
      ))}
    </View>
  );
}
