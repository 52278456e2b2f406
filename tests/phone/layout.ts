/*
 * Computes where the app's native views would stand on a phone, by copying their tree into Yoga
 * nodes and letting Yoga lay them out. `layoutAs` does this for one configuration: it builds each
 * window, applies the styles, measures text by a rough rule and returns the boxes by view tag.
 * `layout` uses the phone's configuration alone, while `misplaced` runs both and reports the views
 * whose boxes differ. Positions are relative to the parent node, as Yoga gives them.
 */
import Yoga, {
  Align,
  Direction,
  Display,
  Edge,
  Errata,
  FlexDirection,
  Gutter,
  Justify,
  Overflow,
  PositionType,
  Wrap,
  type Config,
  type Node,
} from 'yoga-layout';
import type { Box, Shown } from './native/host';

type Boxes = ReadonlyMap<number, Box>;
type Props = Record<string, Value>;
type Value = number | `${number}%` | 'auto';

const WINDOW = { width: 390, height: 844 };
/**
 * Keys are the middle or end of a property's name: `Left` leads to `marginLeft`, `paddingLeft`,
 * `borderLeftWidth` and `left`. The empty key leads to `margin`, `padding`, `borderWidth` and
 * `inset`.
 */
const EDGES = {
  ...{ '': Edge.All, Horizontal: Edge.Horizontal, Vertical: Edge.Vertical },
  ...{ Left: Edge.Left, Right: Edge.Right, Top: Edge.Top, Bottom: Edge.Bottom },
  ...{ Start: Edge.Start, End: Edge.End },
};
const SIZES = ['Width', 'Height', 'MinWidth', 'MinHeight', 'MaxWidth', 'MaxHeight'] as const;

/** "flex-start" is `FlexStart` there. */
function named<T extends object>(words: T, word: unknown): T[keyof T] | undefined {
  // A missing word becomes "Undefined", which none of the enums has, so the caller's `??` default
  // applies.
  const name = String(word).replace(/(^|-)(.)/g, (_all, _dash, letter) => letter.toUpperCase());
  return words[name as keyof T];
}

function configOf(errata: Errata): Config {
  const config = Yoga.Config.create();
  config.setErrata(errata);
  // Three pixels to a point, so Yoga rounds positions and sizes to thirds of a point.
  config.setPointScaleFactor(3);
  return config;
}
/** Phones keep some old habits, so that apps that were made for them stay as they are. */
const PHONE = configOf(Errata.All);
const BROWSER = configOf(Errata.None);

function style(node: Node, given: Props, config: Config): void {
  // Removed properties come as null, and some views have a boolean `bottom`.
  const props: Props = Object.fromEntries(
    Object.entries(given).filter(([, value]) => /number|string/.test(typeof value)),
  );
  for (const size of SIZES) {
    // `MinWidth` reads the property `minWidth` and calls `setMinWidth`. The cast only quiets the
    // compiler; percentages and "auto" arrive here too.
    const value = props[`${size.charAt(0).toLowerCase()}${size.slice(1)}`];
    if (value !== undefined) node[`set${size}`](value as number);
  }
  for (const [side, edge] of Object.entries(EDGES)) {
    const [margin, padding] = [props[`margin${side}`], props[`padding${side}`]];
    if (margin !== undefined) node.setMargin(edge, margin);
    if (padding !== undefined) node.setPadding(edge, padding as number);
    const border = props[`border${side}Width`];
    if (border !== undefined) node.setBorder(edge, border as number);
    const place = props[side ? side.toLowerCase() : 'inset'];
    if (place !== undefined) node.setPosition(edge, place as number);
  }
  const { flex } = props;
  // The comparison is by identity, so a phone layout must be given this very `PHONE` object.
  if (typeof flex === 'number' && config === PHONE) node.setFlex(flex);
  else if (typeof flex === 'number' && flex > 0) {
    // A browser takes it for the three that it stands for, which others may replace.
    node.setFlexGrow(flex);
    node.setFlexShrink(1);
    node.setFlexBasis(0);
  }
  // These must follow `flex`: in the browser's case, `flex: 1` with `flexBasis: 'auto'` has to end
  // as grow 1, shrink 1 and basis auto.
  if (props.flexGrow !== undefined) node.setFlexGrow(props.flexGrow as number);
  if (props.flexShrink !== undefined) node.setFlexShrink(props.flexShrink as number);
  if (props.flexBasis !== undefined) node.setFlexBasis(props.flexBasis);
  if (props.aspectRatio !== undefined) node.setAspectRatio(Number(props.aspectRatio));
  if (props.gap !== undefined) node.setGap(Gutter.All, props.gap as number);
  if (props.rowGap !== undefined) node.setGap(Gutter.Row, props.rowGap as number);
  if (props.columnGap !== undefined) node.setGap(Gutter.Column, props.columnGap as number);
  node.setFlexDirection(named(FlexDirection, props.flexDirection) ?? FlexDirection.Column);
  node.setFlexWrap(String(props.flexWrap) === 'wrap' ? Wrap.Wrap : Wrap.NoWrap);
  node.setAlignItems(named(Align, props.alignItems) ?? Align.Stretch);
  node.setAlignSelf(named(Align, props.alignSelf) ?? Align.Auto);
  node.setJustifyContent(named(Justify, props.justifyContent) ?? Justify.FlexStart);
  node.setPositionType(named(PositionType, props.position) ?? PositionType.Relative);
  node.setDisplay(named(Display, props.display) ?? Display.Flex);
}

const textOf = ({ props, children }: Shown): string =>
  typeof props.text === 'string' ? props.text : children.map(textOf).join('');

/** Letters of one width are good enough to see where things go. */
function measureText(shown: Shown, room: number) {
  const { fontSize = 14, lineHeight, numberOfLines = 0, placeholder = '' } = shown.props;
  const size = Number(fontSize);
  const text = textOf(shown) || String(placeholder);
  // Characters after U+2E80, such as Chinese ones, are as wide as the font size and others 0.52 of
  // it. At size 14, fifty Latin letters take 50 × 7.28 = 364.
  const width = [...text].reduce((sum, letter) => sum + size * (letter > '\u2e80' ? 1 : 0.52), 0);
  // A width of 364 in a room of 100 makes 4 lines, 65.52 high at the default line height of 16.38.
  // A room of 0 or NaN means no limit. Empty text still has one line, and the font size as least
  // divisor prevents a division by zero.
  const lines = Math.ceil(width / Math.max(size, room || width)) || 1;
  const shownLines = Math.min(lines, Number(numberOfLines) || lines);
  return {
    width: Math.min(width, room || width),
    height: shownLines * Number(lineHeight ?? 1.17 * size),
  };
}

function layoutAs(config: Config, roots: readonly Shown[]): Boxes {
  const built: [number, Node][] = [];
  const windows: Shown[] = [...roots];
  const tops: Node[] = [];
  const build = (shown: Shown): Node => {
    const node = Yoga.Node.create(config);
    const props = shown.props as Props;
    style(node, props, config);
    built.push([shown.tag, node]);
    if (/ScrollView$/.test(shown.name)) node.setOverflow(Overflow.Scroll);
    if (/^(RCTText|AndroidTextInput)$/.test(shown.name)) {
      // Yoga allows no children on a node that measures itself, so text nested in a text gets no
      // box of its own.
      node.setMeasureFunc((room) => measureText(shown, room));
    } else if (!shown.name.startsWith('RNSVG')) {
      for (const child of shown.children) {
        // Each modal is a window of its own.
        if (child.name === 'RCTModalHostView') windows.push(child);
        else node.insertChild(build(child), node.getChildCount());
      }
    }
    return node;
  };
  // `build` may add modals to `windows` during the loop, so the length is read again on each turn.
  for (let at = 0; at < windows.length; at += 1) {
    const shown = windows[at];
    if (!shown) continue;
    // The copy makes a window's top view fill the screen whatever its own style says, and leaves
    // the app's props untouched.
    const node = build({ ...shown, props: { ...shown.props, ...WINDOW, position: 'relative' } });
    tops.push(node);
    node.calculateLayout(WINDOW.width, WINDOW.height, Direction.LTR);
  }
  const boxes = new Map(
    built.map(([tag, node]) => {
      const { left: x, top: y, width, height } = node.getComputedLayout();
      return [tag, { x, y, width, height }];
    }),
  );
  // The nodes live in WebAssembly memory, which isn't garbage collected. They may be freed only
  // now that the boxes have been copied out.
  for (const node of tops) node.freeRecursive();
  return boxes;
}

export const layout = (roots: readonly Shown[]): Boxes => layoutAs(PHONE, roots);

const SIDES = ['x', 'y', 'width', 'height'] as const;

/** The elements that Android places elsewhere than a browser, in which the app's look was checked. */
export function misplaced(roots: readonly Shown[]): string[] {
  const [phone, browser] = [layoutAs(PHONE, roots), layoutAs(BROWSER, roots)];
  const find = (shown: Shown): string[] => {
    const [here, there] = [phone.get(shown.tag), browser.get(shown.tag)];
    // One rounding step of a third is tolerated, two are not. A view without a box in either
    // layout counts as equal.
    if (SIDES.every((side) => Math.abs((here?.[side] ?? 0) - (there?.[side] ?? 0)) < 0.5)) {
      // The search goes deeper only where the parent agrees, so a shifted view is reported once
      // and not again for everything inside it.
      return shown.children.flatMap(find);
    }
    const boxes = `${JSON.stringify(here)}, in a browser ${JSON.stringify(there)}`;
    return [`"${textOf(shown)}" ${boxes}: ${JSON.stringify(shown.props)}`];
  };
  return roots.flatMap(find);
}
