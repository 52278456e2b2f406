import { createHistoryPageController, isScreenFilled } from '@/chat/history/historyPages';
import { createStore } from '@/foundation/flow/store';
import {
  createPresentationController,
  findNewOutgoingRenderKey,
  type MessageListChangeType,
  type PlacedMessage,
} from './presentation';
import {
  holdsBack,
  isAtLatest,
  isFarFromEnd,
  isNearStart,
  isListStill,
  mayBeginHistory,
  canAutoScrollToLatest,
  nextScrollState,
  openingScrollState,
  type ScrollEvent,
} from './scrollMode';

/** The messages of one conversation, from the chat engine. */
export interface MessageSource<M> {
  messages(): readonly M[];
  /** Nothing is older than the first message. */
  isCompleted(): boolean;
  /** How far back the history has been read; another text after every page. */
  oldestBoundary(): string;
  /** Resolves when the next older page is among the messages. */
  loadMoreMessage(): Promise<void>;
  /** Resolves when the newest messages are there. */
  align(): Promise<void>;
}

/** Where the list stands, in px. */
export interface ChatScrollMetrics {
  offsetY: number;
  contentHeight: number;
  viewportHeight: number;
}

/** The state that the list component draws. */
export interface DrawnList<M> {
  messages: readonly M[];
  /** Nothing came before the first of them. */
  isWhole: boolean;
  /** The newest messages are there, so that the list begins with them. */
  isMounted: boolean;
  /** The list has reached its place; until then it is invisible. */
  isRevealed: boolean;
  isLoadingOlder: boolean;
  /** The end stays in view when rows come or change their height. */
  follows: boolean;
  /** The newest message is well out of sight. */
  isAway: boolean;
  /** On its way to a message, which leads away from the end. */
  isLocating: boolean;
  /** Each new object asks for one scroll to the end, after the messages beside it are drawn. */
  toEnd: object | undefined;
}

interface HistoryPageRequest {
  boundary: string;
  isDone: boolean;
}

const SAMPLE_MS = 32;
const UNFOLDED_MS = 200;
const OPENING_DEADLINE_MS = 2000;
/** At most so many pages to fill the screen before it is shown. */
const MOST_PAGES_TO_FILL = 10;

/**
 * Decides when an open conversation shows its messages, loads older pages and scrolls to its end. Made anew each time
 * that a conversation is opened.
 */
export function createMessageListController<M extends PlacedMessage>(source: MessageSource<M>) {
  const drawn = createStore<DrawnList<M>>({
    messages: [],
    isWhole: false,
    isMounted: false,
    isRevealed: false,
    isLoadingOlder: false,
    follows: true,
    isAway: false,
    isLocating: false,
    toEnd: undefined,
  });
  const presentation = createPresentationController<M>();
  const history = createHistoryPageController();
  let state = openingScrollState;
  /** A short list never sends a scroll event, so its metrics are read. */
  let readMetrics: (() => ChatScrollMetrics | undefined) | undefined;
  let isPositioning = false;
  let wantsEnd = false;
  let pagesToFill = 0;
  let page: HistoryPageRequest | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let deadline: ReturnType<typeof setTimeout> | undefined;
  let isClosed = false;

  const change = (part: Partial<DrawnList<M>>) => drawn.set((now) => ({ ...now, ...part }));
  const isOpening = () => !drawn.get().isRevealed;
  const send = (event: ScrollEvent) => {
    state = nextScrollState(state, event);
    const [follows, isAway] = [canAutoScrollToLatest(state), isFarFromEnd(state)];
    const isLocating = state.mode === 'LOCATING';
    const known = drawn.get();
    const isKnown = known.follows === follows && known.isAway === isAway;
    if (!isKnown || known.isLocating !== isLocating) change({ follows, isAway, isLocating });
  };
  const sampleStillness = () => {
    const metrics = readMetrics?.();
    send(metrics ? { type: 'measured', ...metrics } : { type: 'sampled' });
  };
  const scheduleStillnessCheck = (ms = SAMPLE_MS) =>
    void (timer ??= setTimeout(checkStillness, ms));
  const scrollToLatest = () => change({ toEnd: {} });

  const applyWishForEnd = () => {
    if (!wantsEnd || holdsBack(state) || state.mode === 'LOCATING') return;
    wantsEnd = false;
    send({ type: 'followAsked' });
    scrollToLatest();
  };
  const show = (kind: MessageListChangeType) => {
    const messages = presentation.shown();
    if (drawn.get().messages !== messages) change({ messages, isWhole: source.isCompleted() });
    if (kind === 'APPEND' && state.mode === 'FOLLOW_LATEST') scrollToLatest();
    applyWishForEnd();
  };
  const ingest = (force = false) => {
    const messages = source.messages();
    if (state.mode !== 'BOOTSTRAP' && !state.isMoved) {
      wantsEnd ||= findNewOutgoingRenderKey(presentation.shown(), messages) !== undefined;
    }
    const kind = presentation.ingest(messages, !force && holdsBack(state));
    if (kind) show(kind);
    else scheduleStillnessCheck();
  };

  const reveal = () => {
    clearTimeout(deadline);
    if (isClosed || !isOpening()) return;
    if (state.mode === 'BOOTSTRAP') send({ type: 'positioned' });
    change({ isRevealed: true });
  };
  /** Fills the screen, then scrolls once to the end, which also closes the list's own opening. */
  const position = () => {
    if (!isOpening() || !readMetrics || page || isPositioning) return;
    const isFilled =
      source.isCompleted() ||
      pagesToFill >= MOST_PAGES_TO_FILL ||
      isScreenFilled(state.contentHeight, state.viewportHeight);
    if (isFilled) {
      isPositioning = true;
      scrollToLatest();
    } else {
      send({ type: 'historyWanted' });
      scheduleStillnessCheck();
    }
  };

  const settlePage = ({ boundary }: HistoryPageRequest) => {
    page = undefined;
    const kind = presentation.commitPending();
    const advanced = source.oldestBoundary() !== boundary;
    history.complete({ advanced });
    send({ type: 'historyEnded', whileOpening: isOpening() });
    change({ isLoadingOlder: false, isWhole: source.isCompleted() });
    show(kind ?? 'UNCHANGED');
    // A user who waits at the top gets the page as soon as it can be loaded.
    if (!advanced && isNearStart(state)) send({ type: 'historyWanted' });
  };
  const beginPage = () => {
    const whileOpening = isOpening();
    if (source.isCompleted() || !mayBeginHistory(state, whileOpening)) return;
    const begun: HistoryPageRequest = { boundary: source.oldestBoundary(), isDone: false };
    if (!history.tryBegin(begun.boundary)) return;
    send({ type: 'historyBegan', whileOpening });
    if (whileOpening) pagesToFill += 1;
    page = begun;
    change({ isLoadingOlder: true });
    source
      .loadMoreMessage()
      // The boundary tells whether the page had any messages.
      .catch((error: unknown) => console.warn('[chat] older messages not loaded', error))
      .finally(() => {
        begun.isDone = true;
        scheduleStillnessCheck();
      });
  };
  /** Does what had to wait until the list rests: loads older pages, and shows messages that were held back. */
  function checkStillness() {
    timer = undefined;
    if (isClosed) return;
    sampleStillness();
    if (isListStill(state)) {
      if (page?.isDone) settlePage(page);
      else if (!page) {
        const kind = presentation.commitPending();
        if (kind) show(kind);
        beginPage();
      }
    }
    position();
    // The end of a gesture checks again: a menu may stay open for minutes.
    if (state.isMoved) return;
    if (page?.isDone || (!page && presentation.hasPending())) scheduleStillnessCheck();
    else if (!page && state.wantsHistory && !source.isCompleted()) {
      scheduleStillnessCheck(Math.max(SAMPLE_MS, history.getRetryDelay(source.oldestBoundary())));
    }
  }

  return {
    drawn,
    getMode: () => state.mode,
    /** The engine's list has changed. */
    ingest: () => ingest(),
    async open() {
      deadline = setTimeout(() => {
        ingest(true);
        change({ isMounted: true, toEnd: {} });
        reveal();
      }, OPENING_DEADLINE_MS);
      await source.align().catch(() => undefined);
      if (isClosed) return;
      ingest(true);
      change({ isMounted: true });
      if (presentation.shown().length === 0) reveal();
    },
    close() {
      isClosed = true;
      clearTimeout(timer);
      clearTimeout(deadline);
    },

    /** The list component has drawn its first rows. */
    onReady(metrics: () => ChatScrollMetrics | undefined) {
      readMetrics = metrics;
      sampleStillness();
      position();
    },
    /** A scroll to the end has ended. */
    onScrolledToEnd() {
      isPositioning = false;
      if (!isOpening()) return;
      sampleStillness();
      if (isAtLatest(state)) reveal();
      else scheduleStillnessCheck();
    },
    onScrolled(metrics: ChatScrollMetrics) {
      send({ type: 'measured', ...metrics });
      if (isOpening() || state.mode !== 'BROWSING' || source.isCompleted()) return;
      if (!isNearStart(state)) return;
      send({ type: 'historyWanted' });
      scheduleStillnessCheck();
    },
    onGestureBegan() {
      wantsEnd = false;
      send({ type: 'gestureBegan' });
    },
    onGestureEnded() {
      sampleStillness();
      send({ type: 'gestureEnded' });
      scheduleStillnessCheck();
    },

    /** The user unfolds a long message, which grows below the line that they are reading. */
    onUnfolded() {
      send({ type: 'unfolded' });
      // An unfolded message sends no scroll event: a later check offers the button to the newest message.
      scheduleStillnessCheck(UNFOLDED_MS);
    },
    /** The user tapped the arrow, or has sent a message. */
    followLatestForUserAction() {
      wantsEnd = true;
      applyWishForEnd();
      scheduleStillnessCheck();
    },
    /** `find` gives the row once it is in the list; `jump` ends when the list stands there. */
    async locate(find: () => Promise<string | undefined>, jump: (key: string) => Promise<void>) {
      send({ type: 'locateBegan' });
      const key = await find();
      // A touch of the list meanwhile cancels the jump.
      const isWanted = !isClosed && state.mode === 'LOCATING';
      if (key !== undefined && isWanted) {
        ingest(true);
        await jump(key);
      }
      sampleStillness();
      send({ type: 'locateEnded' });
      scheduleStillnessCheck();
      return key !== undefined && isWanted;
    },
  };
}

export type MessageListController<M extends PlacedMessage> = ReturnType<
  typeof createMessageListController<M>
>;
