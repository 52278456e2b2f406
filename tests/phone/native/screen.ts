/*
 * Keeps the tree of views that the app draws and answers its questions about sizes and places. The
 * app builds nodes through `nativeFabricUIManager`, and `completeRoot` makes a finished set the
 * current `roots`, after which `settle` has the host lay them out. Measuring reads those boxes
 * together with the scroll offsets, and events go back through the handler that the app
 * registered. Boxes, offsets and direct changes are kept by tag, because each redraw replaces the
 * nodes but a copy keeps its tag.
 */
import { app, call, host, nothing, type Box, type Native, type Shown } from './host';

let roots: readonly Shown[] = [];
let boxes: ReadonlyMap<number, Box> = new Map();
/**
 * Until the app registers its handler, events go to `nothing` and are lost.
 */
let tell: (handle: unknown, event: string, payload: object) => void = nothing;
/** The properties that animations have changed directly, by view. */
const changed = new Map<number, object>();
const scrolled = new Map<number, number>();
/**
 * The last box sent to each view, as JSON, so that a redraw which moves nothing sends no new
 * event.
 */
const laidOut = new Map<number, string>();

/**
 * Gives a parent before its children and siblings in drawing order, so the last match is the one
 * drawn latest. Without an argument it takes the roots current at the call.
 */
export function* walk(shown: readonly Shown[] = roots): Generator<Shown> {
  for (const one of shown) {
    yield one;
    yield* walk(one.children);
  }
}

export const send = ({ handle, tag }: Shown, event: string, payload: object = {}) =>
  call(tell, handle, event, { target: tag, timeStamp: Date.now(), ...payload });

const nowhere: Box = { x: 0, y: 0, width: 0, height: 0 };
const boxOf = ({ tag }: Shown) => boxes.get(tag) ?? nowhere;

/**
 * Direct changes win over what the app drew, also after later redraws. The result is a new tree
 * for layout only; `roots` keeps the drawn properties.
 */
function withChanges(shown: Shown): Shown {
  const props = { ...shown.props, ...changed.get(shown.tag) };
  return { ...shown, props, children: shown.children.map(withChanges) };
}

/** The app asks for sizes right after it has drawn, and hears of them a moment later. */
function settle(): void {
  boxes = host.layout(roots.map(withChanges));
  // The roots and boxes are read when the timer runs, so after two quick redraws a view hears only
  // of its latest box.
  host.later(() => {
    for (const shown of walk()) {
      const layout = boxOf(shown);
      const size = JSON.stringify(layout);
      if (!shown.props.onLayout || laidOut.get(shown.tag) === size) continue;
      laidOut.set(shown.tag, size);
      send(shown, 'topLayout', { layout: { ...layout } });
    }
  }, 0);
}

function placeOf(wanted: Shown): Box {
  // A box is relative to its parent, so offsets are added on the way down, less what the parent
  // has scrolled. In a list at y 100 scrolled by 40, a child at y 60 is at 100 - 40 + 60 = 120. A
  // view that is no longer drawn gets zeros.
  const find = (shown: readonly Shown[], left: number, top: number): Box | undefined => {
    for (const one of shown) {
      const box = boxOf(one);
      const [x, y] = [left + box.x, top + box.y];
      if (one.tag === wanted.tag) return { ...box, x, y };
      const found = find(one.children, x, y - (scrolled.get(one.tag) ?? 0));
      if (found) return found;
    }
    return undefined;
  };
  return find(roots, 0, 0) ?? nowhere;
}

function scroll(list: Shown, to: number): void {
  const { width, height } = boxOf(list);
  const content = list.children[0] ? boxOf(list.children[0]) : nowhere;
  // Content of 1000 in a list of 800 scrolls to 200 at most, also for Infinity. Content shorter
  // than the list gives a negative limit, which the outer `max` turns into 0.
  const y = Math.max(0, Math.min(to, content.height - height));
  // The offset counts at once and the event comes later, so measuring right after the command
  // already gives the new place.
  scrolled.set(list.tag, y);
  host.later(() => {
    const contentSize = { width: content.width, height: content.height };
    const measures = { contentSize, layoutMeasurement: { width, height } };
    send(list, 'topScroll', { contentOffset: { x: 0, y }, zoomScale: 1, ...measures });
  }, 0);
}

const COMMANDS: Record<string, (shown: Shown, given: Native[]) => void> = {
  scrollTo: (shown, [, y]) => scroll(shown, y),
  scrollToEnd: (shown) => scroll(shown, Infinity),
  focus: (shown) => send(shown, 'topFocus'),
  blur: (shown) => send(shown, 'topBlur'),
};

type Done = (...numbers: number[]) => void;
const measures = {
  measure(shown: Shown, done: Done) {
    const place = placeOf(shown);
    // The first two numbers are relative to the parent and the last two to the window, with
    // scrolling taken into account.
    const { x, y, width, height } = boxOf(shown);
    done(x, y, width, height, place.x, place.y);
  },
  measureInWindow(shown: Shown, done: Done) {
    const { x, y, width, height } = placeOf(shown);
    done(x, y, width, height);
  },
  measureLayout(shown: Shown, other: Shown, _fail: unknown, done: Done) {
    const [own, base] = [placeOf(shown), placeOf(other)];
    done(own.x - base.x, own.y - base.y, own.width, own.height);
  },
  getBoundingClientRect(shown: Shown) {
    const { x, y, width, height } = placeOf(shown);
    return [x, y, width, height];
  },
  setNativeProps({ tag }: Shown, { style, ...props }: { style?: object }) {
    // Style entries are put flat among the other properties and added to earlier changes, so a
    // call that names only one property leaves the rest in force.
    changed.set(tag, { ...changed.get(tag), ...style, ...props });
    settle();
  },
};

/** The elements as the app's refs know them. */
export const elements = {
  ...measures,
  linkRootNode: (tag: number, handle: unknown) => ({ tag, handle }),
  isConnected: () => true,
  getParentNode: () => null,
  getChildNodes: () => [],
  compareDocumentPosition: () => 0,
};

/**
 * The children get a new array, so appending to a copy leaves the drawn tree alone. New properties
 * go over the old ones, and one that is not named keeps its value.
 */
const copy = (shown: Shown, children = shown.children, props: object = {}): Shown => ({
  ...shown,
  children: [...children],
  props: { ...shown.props, ...props },
});

app.nativeFabricUIManager = {
  ...measures,
  createNode: (tag: number, name: string, _root: number, props: object, handle: unknown) => ({
    ...{ tag, name, handle },
    props: { ...props },
    children: [],
  }),
  cloneNode: copy,
  cloneNodeWithNewChildren: (shown: Shown, children: Shown[] = []) => copy(shown, children),
  cloneNodeWithNewProps: (shown: Shown, props: object) => copy(shown, undefined, props),
  // Called either with children and properties or with properties alone; in the second case the
  // copy has no children.
  cloneNodeWithNewChildrenAndProps: (shown: Shown, ...given: Native[]) =>
    Array.isArray(given[0]) ? copy(shown, given[0], given[1]) : copy(shown, [], given[0]),
  createChildSet: () => [],
  appendChild(parent: Shown, child: Shown) {
    parent.children.push(child);
    return parent;
  },
  appendChildToSet: (set: Shown[], child: Shown) => void set.push(child),
  completeRoot(_root: number, set: Shown[]) {
    roots = set;
    settle();
  },
  registerEventHandler: (handler: typeof tell) => (tell = handler),
  // Commands without an entry in `COMMANDS` are ignored.
  dispatchCommand: (shown: Shown, name: string, given: unknown[]) => COMMANDS[name]?.(shown, given),
  ...{ sendAccessibilityEvent: nothing, setIsJSResponder: nothing },
  findShadowNodeByTag_DEPRECATED: () => null,
  ...{ unstable_DefaultEventPriority: 32, unstable_DiscreteEventPriority: 2 },
  ...{ unstable_ContinuousEventPriority: 8, unstable_IdleEventPriority: 268435456 },
  unstable_getCurrentEventPriority: () => 32,
};
