/**
 * Taps, holds and swipes of fingers, mouse and keyboard on an element and all it contains.
 *
 * A tap is the browser's click: it comes at once, also for Enter and Space on a focused button, and never from a
 * disabled one. Browsers send none after a long touch, after one that slides, and while a second finger is down: then it is
 * sent here. Elements that listen may lie in one another; the innermost one answers.
 */

/** How long a finger rests before it is a hold, as everywhere on phones. */
const HOLD = 500;
/** A touch longer than this is told apart from a short one. */
const LONG_TOUCH = 1000;
/** A finger is never quite still. */
const SLOP = 10;
/** What a swipe must cover, and within which time. */
const SWIPE = 60;
const SWIPE_TIME = 1000;
/** The time within which a browser has sent the click that follows a release. */
const CLICK_DELAY = 500;
/** A list still moves when it scrolled this short a time ago. */
const SCROLL_END = 100;

export interface PressListener {
  /** Whether presses here are listened for; else the element around may answer them. */
  listens(target: Element): boolean;
  tap(target: Element): void;
  /** Answers whether the hold was taken. If not, the press still ends in a tap. */
  hold(target: Element): boolean;
  /**
   * An unmoved touch: a short one at its end, a long one as soon as it is long, so that people see when to let go. Answers
   * whether it was taken, and with it the tap that would follow.
   */
  touch?(target: Element, isLong: boolean): boolean;
  /** Whether presses here type. What another finger still presses then counts first. */
  types?(): boolean;
}

const distance = (from: MouseEvent, to: MouseEvent): number =>
  Math.hypot(to.clientX - from.clientX, to.clientY - from.clientY);

const isStillOn = (target: Element, { clientX, clientY }: PointerEvent): boolean =>
  target.closest('button')?.contains(document.elementFromPoint(clientX, clientY)) ?? false;

export type SwipeDirection = 'left' | 'right' | 'up' | 'down';

const answered = new WeakMap<Event, Set<string>>();

/** True for the first that asks: the innermost element. */
export function claim(event: Event, what: string): boolean {
  const claims = answered.get(event) ?? new Set();
  answered.set(event, claims);
  return !claims.has(what) && !!claims.add(what);
}

const isDisabled = (target: Element): boolean => target.closest(':disabled') !== null;
export const isTypedIn = (target: Element): boolean => target.matches('input, textarea, [contenteditable]');
const FOCUSABLE = 'a[href], button, input, select, textarea, summary, [tabindex], [contenteditable]';

let lastScroll = -Infinity;
/** More than one finger has been on the glass since the last one that came alone. Browsers send no click for any of them. */
let isCrowded = false;
let fingers = 0;
/** The press that was released last: the click that follows is its own. */
let released: Press | undefined;
let lastRelease = -Infinity;
/** Lets the press of a finger that is still down count now, before the one that begins. */
let endEarlier: ((next: PointerEvent, types: boolean) => void) | undefined;

/** What a finger or the mouse does between its way down and its way up. */
interface Press {
  /** It has been answered: the click that may follow is no further tap. */
  isDone: boolean;
  /** Its click was sent from here. */
  isClicked: boolean;
  releasedAt: number;
}

function followsPress({ timeStamp }: Event): boolean {
  const since = timeStamp - (released?.releasedAt ?? -Infinity);
  return since >= 0 && since < CLICK_DELAY;
}
const wasAnswered = (event: Event): boolean => !!released?.isDone && followsPress(event);

let isWatching = false;

/** Follows what concerns every element: a list that scrolls, and how many fingers there are. */
function watch(): void {
  if (isWatching) return;
  isWatching = true;
  const look = { capture: true, passive: true };
  const noteScroll = ({ timeStamp }: Event): void => {
    lastScroll = timeStamp;
  };
  const endFinger = (event: TouchEvent): void => {
    fingers = event.touches.length;
    // After a touch that was answered, a click might land on what has appeared in the meantime.
    if (event.type === 'touchend' && event.cancelable && wasAnswered(event)) event.preventDefault();
  };
  const beginFinger = ({ touches, target }: TouchEvent): void => {
    fingers = touches.length;
    isCrowded = fingers > 1;
    // What is taken off the page under a finger hears of its end, and nothing around does.
    listenForEnd(target!);
  };
  const listenForEnd = (target: EventTarget): void => {
    for (const end of ['touchend', 'touchcancel'])
      target.addEventListener(end, endFinger as EventListener, { capture: true, passive: false });
  };
  const forget = (): void => {
    released = undefined;
  };
  addEventListener('scroll', noteScroll, look);
  addEventListener('pointerdown', forget, look);
  addEventListener('touchstart', beginFinger, look);
  listenForEnd(window);
  // Nobody can keep browsers from clicking after a pen.
  const ignoreSecond = (event: MouseEvent): void => {
    if (!event.isTrusted || event.detail === 0 || !released?.isClicked || !followsPress(event)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  addEventListener('click', ignoreSecond, { capture: true });
}

/** Clicks as browsers do after a simple touch: the focus goes there first, so that a field tells what was typed. */
function click(target: Element, { clientX, clientY }: PointerEvent): void {
  const init = { bubbles: true, cancelable: true, detail: 1, clientX, clientY };
  if (target.dispatchEvent(new MouseEvent('mousedown', init))) {
    const next = target.closest<HTMLElement>(FOCUSABLE);
    if (next) next.focus({ preventScroll: true });
    else (document.activeElement as HTMLElement | null)?.blur();
  }
  target.dispatchEvent(new MouseEvent('click', init));
}

/** What can be pressed. Fields show their cursor instead. */
const PRESSED = 'button, summary, a, [key]:not(input, textarea)';
/** A mark that goes sooner is not seen, in milliseconds. */
const SEEN = 100;

/**
 * Marks whatever is pressed with `data-pressed`, for the styles. Phones tell them by `:active` only when they know that the finger does
 * not scroll, and a slow one is at work on the tap by then.
 */
export function markPressed(root: HTMLElement): void {
  const pressed = new Map<number, { element: Element; since: number }>();
  const release = ({ pointerId, timeStamp, type }: PointerEvent): void => {
    const press = pressed.get(pointerId);
    if (!press) return;
    pressed.delete(pointerId);
    const unmark = (): void => {
      const isPressedAgain = [...pressed.values()].some(({ element }) => element === press.element);
      if (!isPressedAgain) press.element.removeAttribute('data-pressed');
    };
    // It scrolls: this was no press.
    if (type === 'pointercancel') unmark();
    else setTimeout(unmark, SEEN - (timeStamp - press.since));
  };
  const mark = (event: PointerEvent): void => {
    release(event);
    const element = (event.target as Element).closest(PRESSED);
    const stopsScroll = event.timeStamp - lastScroll < SCROLL_END;
    if (!element || event.button !== 0 || stopsScroll || isDisabled(element)) return;
    pressed.set(event.pointerId, { element, since: event.timeStamp });
    element.setAttribute('data-pressed', '');
  };
  watch();
  root.addEventListener('pointerdown', mark, { capture: true, passive: true });
  for (const end of ['pointerup', 'pointercancel'] as const)
    addEventListener(end, release, { capture: true, passive: true });
}

/** Sends the clicks that browsers do not, to whatever in the element listens for nothing else. */
export function sendClicks(element: HTMLElement): void {
  watch();
  const listener = { listens: (target: Element) => target.closest(PRESSED) !== null, hold: () => false };
  element.addEventListener('pointerdown', (event) => followPress(event, listener));
}

function followPress(event: PointerEvent, listener: Omit<PressListener, 'tap'>): void {
  const target = event.target as Element;
  if (event.button !== 0 || !listener.listens(target) || !claim(event, 'press')) return;
  // Two thumbs that type: keys count in the order in which they go down.
  endEarlier?.(event, listener.types?.() ?? false);
  const press: Press = { isDone: false, isClicked: false, releasedAt: 0 };
  const begin = event.timeStamp;
  const isFinger = event.pointerType !== 'mouse';
  const stopsScroll = begin - lastScroll < SCROLL_END;
  const end = new AbortController();
  const { signal } = end;
  let isMoved = false;
  let last = event;

  const key = target.closest('button, [key]');
  /** What is pressed, unless it has gone or is locked. A drawing may have replaced the text or the icon under the finger. */
  const findPressed = (): Element | undefined => {
    const pressed = [target, key].find((one) => one?.isConnected);
    return pressed && !isDisabled(pressed) ? pressed : undefined;
  };

  /** A thumb that is fast slides on its key. One that leaves it takes the press back. */
  const isLeft = (): boolean => isMoved && !isStillOn(findPressed() ?? target, last);

  const stopTimers = (): void => {
    for (const timer of timers) clearTimeout(timer);
  };
  const answer = (isTaken: (pressed: Element) => boolean | undefined): void => {
    const pressed = findPressed();
    if (!press.isDone && pressed) press.isDone = isTaken(pressed) ?? false;
  };
  const after = (time: number, isTaken: (pressed: Element) => boolean | undefined) =>
    setTimeout(() => answer(isTaken), time);
  const timers = [
    after(HOLD, (pressed) => listener.hold(pressed)),
    after(LONG_TOUCH, (pressed) => listener.touch?.(pressed, true)),
  ];
  const touch = (): void => answer((pressed) => listener.touch?.(pressed, false));
  const sendClick = (pressed: Element): void => {
    click(pressed, event);
    press.isDone = press.isClicked = true;
  };
  const endNow = (next: PointerEvent, types: boolean): void => {
    if (isLeft()) return;
    touch();
    const pressed = findPressed();
    // Two fingers may also begin to scroll or to enlarge, and a hand may rest.
    const isTapped = types && isFinger && !isMoved && !stopsScroll && next.timeStamp - begin < HOLD;
    if (isTapped && pressed && !press.isDone) sendClick(pressed);
  };
  endEarlier = endNow;
  signal.addEventListener('abort', () => {
    stopTimers();
    if (endEarlier === endNow) endEarlier = undefined;
  });

  const follow = (
    name: 'pointerdown' | 'pointermove' | 'pointerup' | 'pointercancel',
    react: (now: PointerEvent) => void,
  ): void =>
    addEventListener(name, (now) => now.pointerId === event.pointerId && react(now), {
      capture: true,
      signal,
    });
  follow('pointercancel', () => end.abort());
  // Its release went to another window, such as a dialog of the browser.
  follow('pointerdown', () => end.abort());
  follow('pointermove', (now) => {
    last = now;
    isMoved ||= distance(event, now) > SLOP;
    if (isMoved) stopTimers();
  });
  follow('pointerup', (now) => {
    end.abort();
    const time = now.timeStamp - begin;
    // A hand that lies on the glass while the other one works.
    const isResting = time > LONG_TOUCH && lastRelease > begin;
    press.releasedAt = lastRelease = now.timeStamp;
    released = press;
    last = now;
    if (isLeft()) return;
    touch();
    const pressed = findPressed();
    if (press.isDone || !isFinger || stopsScroll || !pressed) return;
    const isSwipe = distance(event, now) >= SWIPE;
    if (isResting || isSwipe) return;
    // In a field they move the cursor and select.
    const isLongOrSlid = (isMoved || time > HOLD / 2) && !isTypedIn(pressed);
    if (isCrowded || isLongOrSlid) sendClick(pressed);
  });
}

export function onPress(element: HTMLElement, listener: PressListener): void {
  watch();
  element.addEventListener('pointerdown', (event) => followPress(event, listener));

  element.addEventListener('contextmenu', (event) => {
    const target = event.target as Element;
    if (isTypedIn(target) || event.defaultPrevented) return;
    // Some browsers tell of a finger or a pen that rests only when it goes.
    const isByFinger = fingers > 0 || wasAnswered(event);
    // The keyboard's menu key and the other key of a mouse do what a finger does that rests.
    const isHeld = !isByFinger && !isDisabled(target) && listener.listens(target) && listener.hold(target);
    if (isByFinger || isHeld) event.preventDefault();
  });

  // Enter presses a button again and again for as long as it is held.
  element.addEventListener('keydown', (event) => {
    if (event.repeat && event.key === 'Enter' && (event.target as Element).matches('button'))
      event.preventDefault();
  });

  /** The field that a click on its label is passed on to. */
  let passedOn: Element | null = null;

  element.addEventListener('click', (event) => {
    const target = event.target as Element;
    const isPassedOn = target === passedOn;
    passedOn = null;
    const button = target.closest('button');
    // Forms here are never sent; they only group fields.
    if (button?.form && button.type === 'submit') event.preventDefault();
    if (!listener.listens(target) || !claim(event, 'press')) return;
    const isByPointer = event.detail > 0;
    if (isPassedOn || isDisabled(target) || (isByPointer && wasAnswered(event))) return;

    const control = target.closest('label')?.control;
    if (control && !control.contains(target) && !button) {
      passedOn = control;
      setTimeout(() => {
        passedOn = null;
      });
    }
    // Some screen readers click like a pointer, but press nothing before.
    const isPressed = isByPointer && followsPress(event);
    if (isPressed || !listener.touch?.(target, false)) listener.tap(target);
  });
}

/**
 * Keeps two thumbs that type from scrolling: when one is lifted, Chromium takes the slide of the other one for a scroll, whatever
 * `touch-action` says, and its key would be lost. Not for long lists: their scrolling would wait for the app.
 */
export function holdStill(element: HTMLElement): void {
  const hold = (event: TouchEvent): void => {
    const scrolls = (isFlat: boolean): boolean =>
      canScroll(event.target as Element, document.documentElement, isFlat);
    if (isCrowded && event.cancelable && !scrolls(true) && !scrolls(false)) event.preventDefault();
  };
  element.addEventListener('touchmove', hold, { passive: false });
}

export interface SwipeListener {
  listens(): boolean;
  swipe(target: Element, direction: SwipeDirection): void;
}

/** Swipes that do not scroll what lies under the finger. */
export function onSwipe(element: HTMLElement, listener: SwipeListener): void {
  const follow = (start: Point, begin: Event, point: Point, end: Event): boolean => {
    const target = begin.target as Element;
    const x = point.clientX - start.clientX;
    const y = point.clientY - start.clientY;
    const isFlat = Math.abs(x) > Math.abs(y);
    const [along, across] = isFlat ? [Math.abs(x), Math.abs(y)] : [Math.abs(y), Math.abs(x)];
    if (along < SWIPE || across > along / 2 || end.timeStamp - begin.timeStamp > SWIPE_TIME) return false;
    if (canScroll(target, element, isFlat) || !listener.listens() || !claim(end, 'swipe')) return false;
    listener.swipe(target, isFlat ? (x < 0 ? 'left' : 'right') : y < 0 ? 'up' : 'down');
    return true;
  };

  // Touch events go on when the browser scrolls; pointer events do not.
  let start: TouchEvent | undefined;
  element.addEventListener(
    'touchstart',
    (event) => {
      start = event.touches.length === 1 ? event : undefined;
    },
    { passive: true },
  );
  element.addEventListener('touchend', (event) => {
    if (start) follow(start.touches[0]!, start, event.changedTouches[0]!, event);
    start = undefined;
  });

  element.addEventListener('pointerdown', (event) => {
    if (event.pointerType !== 'mouse' || event.button !== 0) return;
    addEventListener('pointerup', (end) => follow(event, event, end, end) && ignoreClick(), { once: true });
  });
}

type Point = Pick<Touch, 'clientX' | 'clientY'>;

/** A mouse that was dragged and released over one element clicks it nevertheless. */
function ignoreClick(): void {
  const end = new AbortController();
  const ignore = (event: Event): void => {
    event.preventDefault();
    event.stopPropagation();
  };
  addEventListener('click', ignore, { capture: true, signal: end.signal });
  setTimeout(() => end.abort());
}

function canScroll(from: Element, to: Element, isFlat: boolean): boolean {
  for (let node: Element | null = from; node; node = node === to ? null : node.parentElement) {
    const room = isFlat ? node.scrollWidth - node.clientWidth : node.scrollHeight - node.clientHeight;
    if (room <= 1) continue;
    const style = getComputedStyle(node);
    if (/auto|scroll/.test(isFlat ? style.overflowX : style.overflowY)) return true;
  }
  return false;
}
