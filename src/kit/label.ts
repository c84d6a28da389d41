/**
 * Turns taps, holds, swipes and typing on a part of a screen into events with a key.
 *
 *   html`<div class="foot" ${label({ tap: screen.onLoginLabelTap, change: screen.onLoginLabelChange })}>
 *     <button key="login" class="btn main">…</button>
 *   </div>`
 *
 * The key is the attribute `key` of the element that was hit or of the nearest one around it. Handlers are the screen's
 * own members, named where they are used; the kit calls them on the screen that the template belongs to.
 *
 * What elements may say in their attributes:
 * - `submitButton`: Enter in a field of the screen taps this element;
 * - `tabindex` from 1 on: Enter goes on to the field with the next greater one;
 * - `number` on a field for a number: typing stops at its `maxlength`, `max` or `maxIntValue`;
 * - the class `m-clear` or `m-barcode` around a field and its button: the button empties the field, or asks the screen
 *   for a scan by a tap with the field's key followed by "Barcode".
 */
import { noChange } from 'lit';
import { AsyncDirective, directive } from 'lit/async-directive.js';
import { type ElementPart, type PartInfo, PartType } from 'lit/directive.js';
import { claim, holdStill, onPress, onSwipe, type SwipeDirection } from './gestures.ts';
import { findInScreen, isRightToLeft, scrollPage } from './scroll.ts';
import { holdSubmission, pressEnter, serveFields, typedText } from './typing.ts';

/** What a label asks of the screen it belongs to. */
export interface LabelHost {
  /** The corrected clock, by which repeated taps are told apart. */
  now(): Date;
  /** False while taps must be held back. */
  guardTap(): Promise<boolean>;
  /** Runs a handler: errors are reported, and the screen is drawn again at once and when the handler has settled. */
  run(handler: () => unknown): void;
  /** Stores whether optional parts of labels are collapsed, for all screens. */
  setAutoHide(value: number): void;
}

/** A tap as handlers take it. The keys of the title bar have no element to tell. */
export interface KeyTap {
  key: string;
  element?: HTMLElement | undefined;
}

export interface LabelTap extends KeyTap {
  /** The element that carries the key; the label itself when there is none. */
  element: HTMLElement;
}

export interface LabelSwipe extends LabelTap {
  direction: SwipeDirection;
}

export interface LabelChange {
  key: string;
  value: string;
  input: HTMLInputElement | HTMLTextAreaElement;
}

export interface LabelKeyup extends LabelTap {
  event: KeyboardEvent;
}

export interface LabelEvents {
  tap?: (event: LabelTap) => unknown;
  taphold?: (event: LabelTap) => unknown;
  /** Takes the place of a tap for the keys of keypads: no guard slows it down, and two thumbs may type at once. */
  touch?: (event: LabelTap) => unknown;
  touchhold?: (event: LabelTap) => unknown;
  swipe?: (event: LabelSwipe) => unknown;
  /** A swipe to the side turns a page: 1 to the next, -1 to the previous one, as people read. */
  turn?: (by: 1 | -1) => unknown;
  change?: (event: LabelChange) => unknown;
  input?: (event: LabelChange) => unknown;
  keyup?: (event: LabelKeyup) => unknown;
  /** The element id of what the keys "ScrollUp" and "ScrollDown" of this label move. */
  scrollItemID?: string;
  /** Holds `AutoHide`, which a swipe up or down and the key "AutoHide" switch. */
  data?: { AutoHide?: number };
}

/** The element that carries the key of what was hit, and the key; the label and an empty key when there is none. */
export function getNodeKey(target: Element, label: HTMLElement): LabelTap {
  const element = target.closest<HTMLElement>('[key]');
  if (!element || element === label || !label.contains(element)) return { key: '', element: label };
  return { key: element.getAttribute('key') ?? '', element };
}

/** The keys that work with a wrong clock: they put it right, or belong to the question about it. */
const UNGUARDED = new Set(['getServerTime', 'button2']);
/** A second tap on one of these within 3 seconds is a slip, unless something else was tapped in between, such as a notice. */
const ONCE = new Set(['Confirm', 'save', 'Save', 'Send']);
const REPEAT_TIME = 3000;
let lastTap: { label: LabelDirective; key: string; time: number } | undefined;

type Field = HTMLInputElement | HTMLTextAreaElement;

const isField = (target: EventTarget | null): target is Field =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

/** The labels of each screen, which Enter looks through. */
const labels = new WeakMap<LabelHost, Set<LabelDirective>>();

class LabelDirective extends AsyncDirective {
  element!: HTMLElement;
  events: LabelEvents = {};
  #host!: LabelHost;
  /** Where Enter was pressed: a field that gets the focus before its release has nothing to do with it. */
  #enterIn: EventTarget | null = null;

  constructor(part: PartInfo) {
    super(part);
    if (part.type !== PartType.ELEMENT) throw new Error('label() stands inside the tag of an element');
  }

  render(_events: LabelEvents): unknown {
    return noChange;
  }

  override update(part: ElementPart, [events]: [LabelEvents]): unknown {
    this.events = events;
    if (!this.element) {
      const host = part.options?.host as LabelHost | undefined;
      if (!host) throw new Error('A label belongs to a screen: draw it with render(…, { host: screen })');
      this.#host = host;
      this.element = part.element as HTMLElement;
      this.reconnected();
      this.#listen();
    }
    return noChange;
  }

  override reconnected(): void {
    const all = labels.get(this.#host) ?? new Set();
    labels.set(this.#host, all.add(this));
  }

  override disconnected(): void {
    labels.get(this.#host)?.delete(this);
  }

  /** Hands an event to the screen; answers whether it listens for it. */
  send<Name extends EventName>(name: Name, event: Parameters<NonNullable<LabelEvents[Name]>>[0]): boolean {
    const handler = this.events[name] as ((event: unknown) => unknown) | undefined;
    if (handler) this.#host.run(() => handler.call(this.#host, event));
    return handler !== undefined;
  }

  /** The way of Enter, which needs none of the guards against slips. */
  press(element: HTMLElement): boolean {
    const tap = { key: element.getAttribute('key') ?? '', element };
    return this.send('tap', tap) || this.send('touch', tap);
  }

  #listen(): void {
    const { element } = this;

    onPress(element, {
      listens: (target) => {
        const { tap, taphold, touch, touchhold, data, scrollItemID } = this.events;
        return !!(tap || taphold || touch || touchhold || data || scrollItemID || getService(target));
      },
      tap: (target) => this.#tap(target),
      hold: (target) => this.send('taphold', getNodeKey(target, element)),
      touch: (target, isLong) => {
        if (!this.events.touch && !this.events.touchhold) return false;
        this.send(isLong ? 'touchhold' : 'touch', getNodeKey(target, element));
        return !this.events.tap;
      },
      types: () => this.events.touch !== undefined,
    });

    if (this.events.touch) holdStill(element);

    const collapses = (): boolean => this.events.data?.AutoHide !== undefined;
    onSwipe(element, {
      listens: () => !!(this.events.swipe || this.events.turn) || collapses(),
      swipe: (target, direction) => {
        if (collapses() && direction === 'up') this.#setAutoHide(0);
        if (collapses() && direction === 'down') this.#setAutoHide(1);
        this.send('swipe', { ...getNodeKey(target, element), direction });
        if (direction === 'left' || direction === 'right')
          this.send('turn', (direction === 'left') === isRightToLeft(element) ? -1 : 1);
      },
    });

    serveFields(element);
    for (const name of ['change', 'input'] as const) {
      element.addEventListener(name, (event) => {
        const input = event.target;
        if (!isField(input) || !this.events[name] || !claim(event, name)) return;
        if (name === 'input' && input instanceof HTMLTextAreaElement) return;
        this.send(name, { key: getNodeKey(input, element).key, value: typedText(input), input });
      });
    }

    element.addEventListener('keydown', (event) => {
      if (event.key !== 'Enter') return;
      this.#enterIn = event.target;
      if (event.target instanceof HTMLInputElement) holdSubmission(event.target);
    });
    element.addEventListener('keyup', (event) => {
      const target = event.target as HTMLElement;
      if (event.key === 'Enter' && target instanceof HTMLInputElement) {
        const isPressedHere = this.#enterIn === target;
        this.#enterIn = null;
        if (!isPressedHere || !claim(event, 'enter')) return;
        if (pressEnter(target, labels.get(this.#host)!)) {
          event.preventDefault();
          return;
        }
      }
      if (this.events.keyup && claim(event, 'keyup'))
        this.send('keyup', { ...getNodeKey(target, element), event });
    });
  }

  #tap(target: Element): void {
    const host = this.#host;
    const tap = getNodeKey(target, this.element);
    const { scrollItemID } = this.events;
    const scrolled = tap.key.includes('Scroll') && scrollItemID && findInScreen(this.element, scrollItemID);
    if (scrolled) {
      // Tapped again and again: no guard slows it down.
      if (tap.key === 'ScrollUp') scrollPage(scrolled, 'up');
      if (tap.key === 'ScrollDown') scrollPage(scrolled, 'down');
      this.send('tap', tap);
      return;
    }
    host.run(async () => {
      if (!UNGUARDED.has(tap.key) && !(await host.guardTap())) return;
      if (this.#isSlip(tap.key)) return;
      const service = getService(target);
      if (service) this.#serve(service);
      else if (tap.key === 'AutoHide' && this.events.data)
        this.#setAutoHide(1 - (this.events.data.AutoHide ?? 0));
      else this.send('tap', tap);
    });
  }

  #isSlip(key: string): boolean {
    const time = this.#host.now().getTime();
    const isSame = lastTap?.label === this && lastTap.key === key;
    const since = time - (lastTap?.time ?? 0);
    // The clock may have been put back in the meantime.
    if (ONCE.has(key) && isSame && since >= 0 && since < REPEAT_TIME) return true;
    lastTap = { label: this, key, time };
    return false;
  }

  /** The button beside a field empties it or asks for a scan. */
  #serve({ field, scans }: Service): void {
    const isNumber = field.matches('[number]');
    const isText = !isNumber && ['text', 'password', 'search', 'textarea'].includes(field.type);
    if (isText && scans) {
      this.send('tap', { key: `${field.getAttribute('key') ?? ''}Barcode`, element: field });
    } else {
      field.value = isNumber ? '0' : '';
    }
    for (const name of ['change', 'input']) field.dispatchEvent(new Event(name, { bubbles: true }));
    field.focus();
  }

  #setAutoHide(value: number): void {
    this.#host.run(() => {
      this.events.data!.AutoHide = value;
      this.#host.setAutoHide(value);
    });
  }
}

type EventName = Exclude<keyof LabelEvents, 'scrollItemID' | 'data'>;

/** What the button beside a field does for it. */
interface Service {
  field: Field;
  /** It asks for a scan; else it empties the field. */
  scans: boolean;
}

/** A button with a key of its own serves no field. */
function getService(target: Element): Service | undefined {
  const around = target.closest('button:not([key])')?.closest('.m-clear, .m-barcode');
  const field = around?.querySelector<Field>('input, textarea');
  return around && field ? { field, scans: around.classList.contains('m-barcode') } : undefined;
}

export const label = directive(LabelDirective);

/** The whole seconds that must be over until a tap counts again. */
const SECONDS_BETWEEN_TAPS = 3;

/**
 * Asked where a tap starts something that must not start twice. A second one right after the first, which may still be at
 * work, is a slip of the finger:
 *
 *   if (!acceptTap(this)) return;
 */
export function acceptTap(
  screen: { lastTapDate: Date | undefined; now(): Date },
  seconds = SECONDS_BETWEEN_TAPS,
): boolean {
  const now = screen.now();
  const passed = Math.floor((now.getTime() - (screen.lastTapDate?.getTime() ?? 0)) / 1000);
  // A clock that was set back must not hold taps until the old time comes round again.
  if (passed >= 0 && passed <= seconds) return false;
  screen.lastTapDate = now;
  return true;
}
