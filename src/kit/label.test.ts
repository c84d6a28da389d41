/*
 * Draws small templates with labels into the page, sends them clicks and pointer, key and input
 * events, and compares what the handlers were told with what is expected. The Screen below is the
 * host of these labels: it runs handlers at once, lets a test set its clock and hold back its
 * guard, and notes events as text such as "qty 123". A fresh one is made and attached for each
 * test. Fake timers let holds pass without waiting; a guarded tap is heard only after an await,
 * because the guard answers with a promise. The last table leaves labels aside and asks acceptTap
 * alone.
 */
import { html, render, type TemplateResult } from 'lit';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { acceptTap, type LabelEvents, type LabelHost, label } from './label.ts';

/** A screen that notes what it hears. */
class Screen implements LabelHost {
  /**
   * Milliseconds that now() turns into a date. Repeated taps are judged by this clock and not by
   * the fake timers, so a test moves it by hand.
   */
  time = 0;
  /**
   * While true, guardTap refuses, and guarded keys are dropped before they are remembered as the
   * last tap.
   */
  isHeld = false;
  autoHide: number | undefined;
  heard: string[] = [];
  element = document.createElement('div');

  now(): Date {
    return new Date(this.time);
  }
  async guardTap(): Promise<boolean> {
    return !this.isHeld;
  }
  run(handler: () => unknown): void {
    // The promise of an async handler is not waited for, so whoever expects the outcome of a
    // guarded tap has to let pending promises settle first.
    void handler();
  }
  setAutoHide(value: number): void {
    this.autoHide = value;
  }
  /**
   * Handed over as a bare function: the label calls it with its host as this, which is how it
   * finds the right list.
   */
  note(this: Screen, event: object): void {
    const { key, value, direction } = event as Record<string, string>;
    // Only undefined parts are left out. An empty value stays and leaves a trailing space, so an
    // emptied field reads "note " and a tap without a key reads "".
    this.heard.push([key, value, direction].filter((part) => part !== undefined).join(' '));
  }
  draw(view: TemplateResult): void {
    // The label directive takes its screen from the host option and throws when there is none.
    render(view, this.element, { host: this });
  }
  get(key: string): HTMLElement {
    return this.element.querySelector<HTMLElement>(`[key="${key}"]`)!;
  }
  async tap(key: string): Promise<void> {
    this.get(key).click();
    // Moves the clock by nothing, but lets the promises of the guard settle, after which the tap
    // has reached its handler.
    await vi.advanceTimersByTimeAsync(0);
  }
}

let screen: Screen;
/** Listens for all the named events in one way. */
const all = (...names: (keyof LabelEvents)[]): LabelEvents =>
  Object.fromEntries(names.map((name) => [name, screen.note]));

beforeEach(() => {
  // Comes before anything is drawn, so that timers started by a label are fake from the start.
  vi.useFakeTimers();
  screen = new Screen();
  // The element must be in the document, as focus() does nothing on a detached one.
  document.body.append(screen.element);
});

afterEach(() => {
  // Drawing nothing disconnects the labels, which take themselves out of the set that Enter looks
  // through.
  render(null, screen.element);
  screen.element.remove();
  // What is still waiting runs out on the fake clock; it would be lost once the real timers are
  // back.
  vi.runAllTimers();
  vi.useRealTimers();
});

test('the menu key of a keyboard holds, where a hold is listened for', () => {
  screen.draw(html`<div ${label(all('taphold'))}><button key="row"></button></div>
    <div ${label(all('tap'))}><button key="other"></button></div>`);
  const opensMenu = (key: string) =>
    screen.get(key).dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
  // dispatchEvent answers false when the default was prevented: the menu is suppressed on the row
  // and still opens where nobody listens for a hold.
  expect([opensMenu('row'), opensMenu('other')]).toEqual([false, true]);
  expect(screen.heard).toEqual(['row']);
});

test('a tap tells the nearest key around what was hit, to the innermost label that listens', async () => {
  const inner = vi.fn();
  screen.draw(html`<div key="outside" ${label({ tap: screen.note })}>
    <button key="OK"><b key="">a</b><i id="icon"></i></button>
    <p id="none"></p>
    <button key="locked" disabled></button>
    <div ${label({ tap: inner })}><button key="inner"></button></div>
    <div ${label({ change: inner })}><button key="through"></button></div>
  </div>`);
  // The icon lies in OK, so OK is told. The paragraph finds no key below the label, and the
  // label's own "outside" does not count, which gives "". A disabled button gets no click. The
  // label around "through" listens for changes only, so that tap goes on to the outer one.
  for (const id of ['#icon', '#none', '[key=locked]', '[key=inner]', '[key=through]']) {
    screen.element.querySelector<HTMLElement>(id)!.click();
  }
  await vi.advanceTimersByTimeAsync(0);
  expect(screen.heard).toEqual(['OK', '', 'through']);
  expect(inner).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ key: 'inner' }));
});

// The times are set on the screen's clock. 2999 ms is still a slip and 3000 is not. The last tap
// is shared by all labels, so "ok" in the second one makes the next Confirm count. A clock going
// from 90000 back to 0 gives a negative span, which never counts as a repeat.
test.each<[string, keys: string[], times: number[], heard: string[]]>([
  ['a second Confirm within 3 seconds', ['Confirm', 'Confirm'], [0, 2999], ['Confirm']],
  ['a second Confirm after 3 seconds', ['Confirm', 'Confirm'], [0, 3000], ['Confirm', 'Confirm']],
  ['another key in between', ['save', 'Cancel', 'save'], [0, 10, 20], ['save', 'Cancel', 'save']],
  [
    'a notice that was closed in between',
    ['Confirm', 'ok', 'Confirm'],
    [0, 10, 20],
    ['Confirm', 'ok', 'Confirm'],
  ],
  ['any other key', ['OK', 'OK'], [0, 1], ['OK', 'OK']],
  ['a clock that was put back', ['Save', 'Save'], [90_000, 0], ['Save', 'Save']],
])('repeated taps: %s', async (_, keys, times, heard) => {
  screen.draw(html`<div ${label({ tap: screen.note })}>
    ${['Confirm', 'save', 'Save', 'Cancel', 'OK'].map((key) => html`<button key=${key}></button>`)}
  </div><div ${label({ tap: screen.note })}><button key="ok"></button></div>`);
  for (const [index, key] of keys.entries()) {
    screen.time = times[index]!;
    // Waited for one by one, since the clock is read only after the guard has answered; otherwise
    // the first tap would see the time of a later one.
    await screen.tap(key);
  }
  expect(screen.heard).toEqual(heard);
});

test('while the date is in doubt only the way out can be tapped', async () => {
  screen.isHeld = true;
  screen.draw(html`<div ${label({ tap: screen.note })}>
    <button key="OK"></button><button key="getServerTime"></button><button key="button2"></button>
  </div>`);
  for (const key of ['OK', 'getServerTime', 'button2']) await screen.tap(key);
  expect(screen.heard).toEqual(['getServerTime', 'button2']);
});

/**
 * Goes down on the element, but moves and lets go on the window. No click is sent, so a tap that
 * is heard comes from the pointer events alone.
 */
const press = (element: Element, time: number, move = 0): void => {
  const at = (clientX: number): PointerEventInit & { bubbles: true } => ({
    bubbles: true,
    pointerId: 1,
    pointerType: 'touch',
    clientX,
  });
  element.dispatchEvent(new PointerEvent('pointerdown', at(0)));
  // The move comes before the time passes, so the finger has already left its place when a hold
  // would be due.
  if (move) window.dispatchEvent(new PointerEvent('pointermove', at(move)));
  vi.advanceTimersByTime(time);
  window.dispatchEvent(new PointerEvent('pointerup', at(move)));
};

// A hold is due by 700 ms, while a touch is still short at 900 and long at 1100. A long touch is
// never turned into a short one: without a touchhold handler nothing is heard.
test.each<[string, (keyof LabelEvents)[], time: number, move: number, string[]]>([
  ['a hold, and no tap after it', ['tap', 'taphold'], 700, 0, ['taphold']],
  ['a long press where no hold is listened for', ['tap'], 700, 0, ['tap']],
  ['a finger that moves on', ['taphold', 'touch', 'touchhold'], 700, 40, []],
  ['a short touch', ['touch', 'touchhold'], 900, 0, ['touch']],
  ['a long touch', ['touch', 'touchhold'], 1100, 0, ['touchhold']],
  ['a long touch that is not listened for', ['touch'], 1100, 0, []],
])('%s', async (_, names, time, move, heard) => {
  const events: string[] = [];
  const listeners = Object.fromEntries(names.map((name) => [name, () => events.push(name)]));
  // By the calendar: later than whatever tests before this one have scrolled in the same process.
  vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => Date.now());
  screen.draw(html`<div ${label(listeners)}><button key="1">1</button></div>`);
  press(screen.get('1'), time, move);
  await vi.advanceTimersByTimeAsync(100);
  expect(events).toEqual(heard);
  vi.restoreAllMocks();
});

/** Sends an event of a pen, whose releases browsers follow with clicks and menus that nobody can keep them from. */
const pen = (on: EventTarget, name: string, pointerId = 1): boolean =>
  on.dispatchEvent(
    new PointerEvent(name, { bubbles: true, cancelable: true, pointerId, pointerType: 'pen' }),
  );

// The steps are functions because the table is built before beforeEach has made a screen.
test.each<[string, (keyof LabelEvents)[], act: () => void, heard: string[]]>([
  [
    'a menu that comes as the pen goes holds no second time',
    ['taphold'],
    () => {
      pen(screen.get('1'), 'pointerdown');
      vi.advanceTimersByTime(700);
      pen(window, 'pointerup');
      // The hold has been heard after 700 ms. The menu that follows must be suppressed, hence
      // false, without adding a second "1".
      expect(pen(screen.get('1'), 'contextmenu')).toBe(false);
    },
    ['1'],
  ],
  [
    'a screen reader that clicks like a pointer types on keypads',
    ['touch'],
    () => void screen.get('1').dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 })),
    ['1'],
  ],
  [
    'a key is pressed also when its icon is drawn anew under the finger',
    ['touch'],
    () => {
      // Hits the i inside the key, which the next step throws away. Searched from that detached
      // element at the release, no key would be found around it.
      pen(screen.get('1').firstElementChild!, 'pointerdown');
      screen.get('1').replaceChildren('2');
      pen(window, 'pointerup');
    },
    ['1'],
  ],
  [
    'what has gone is not pressed',
    ['taphold', 'touch'],
    () => {
      pen(screen.get('1'), 'pointerdown');
      screen.get('1').remove();
      // Long enough for a hold and followed by a release, so neither of the two events may come
      // from a removed key.
      vi.advanceTimersByTime(700);
      pen(window, 'pointerup');
    },
    [],
  ],
  [
    'no click follows a touch that has taken its key off the page',
    ['touch'],
    () => {
      // Kept in a variable, because get() no longer finds the key once it is removed.
      const key = screen.get('1');
      const finger = (name: string, touches: unknown[]): boolean =>
        key.dispatchEvent(Object.assign(new Event(name, { bubbles: true, cancelable: true }), { touches }));
      pen(key, 'pointerdown');
      finger('touchstart', [key]);
      pen(window, 'pointerup');
      key.remove();
      // Browsers go on sending touch events to the element where the touch began, even when it has
      // left the page. There they no longer bubble to the label, yet the default, a click, must be
      // prevented.
      expect(finger('touchend', [])).toBe(false);
    },
    ['1'],
  ],
  [
    'a press whose end nobody has told is none',
    ['touch'],
    () => {
      pen(screen.get('1'), 'pointerdown');
      // Has the same pointer id as the press before. One pointer cannot go down twice without a
      // release, so the first press is given up and only "2" is heard.
      pen(screen.get('2'), 'pointerdown');
      pen(window, 'pointerup');
    },
    ['2'],
  ],
])('%s', (_, names, act, heard) => {
  vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => Date.now());
  screen.draw(
    html`<div ${label(all(...names))}><button key="1"><i></i></button><button key="2"></button></div>`,
  );
  pen(window, 'pointerdown', 2); // whatever tests before this one have pressed is over
  act();
  // Nothing is awaited: touches and holds pass no guard and have reached the screen when the steps
  // return.
  expect(screen.heard).toEqual(heard);
  pen(window, 'pointerdown', 2);
  vi.restoreAllMocks();
});

test('of two thumbs the one that came first types first', () => {
  const typed: string[] = [];
  screen.draw(
    html`<div ${label({ touch: ({ key }) => typed.push(key) })}><button key="1"></button><button key="2"></button></div>`,
  );
  const press = (name: string, key: string): void => {
    // Takes the key as pointer id, so the two thumbs are separate pointers. Key 2 is released
    // first, and still 1 must be typed before it.
    const init = { bubbles: true, pointerId: Number(key), pointerType: 'touch' };
    screen.get(key).dispatchEvent(new PointerEvent(name, init));
  };
  for (const [name, key] of [
    ['down', '1'],
    ['down', '2'],
    ['up', '2'],
    ['up', '1'],
  ] as const)
    press(`pointer${name}`, key);
  expect(typed).toEqual(['1', '2']);
});

// Digits are cut from the end: 123 is above a maxIntValue of 100 and becomes 12, while 100 equals
// its max and stays. Without a limit nine digits are kept. A number below its minimum is left, as
// more digits may follow.
test.each([
  ['no limit', '', '1234567890', '123456789'],
  ['maxIntValue', 'maxIntValue="100"', '123', '12'],
  ['max', 'max="100"', '100', '100'],
  ['maxlength', 'maxlength="3"', '12345', '123'],
  ['minima cut nothing', 'minlength="2" min="5"', '1234', '1234'],
])('a typed number: %s', (_, attributes, typed, kept) => {
  screen.draw(html`<div ${label(all('input', 'change'))}></div>`);
  const around = screen.element.firstElementChild!;
  // Put in after the label was drawn, so the events reach it by bubbling and the limits are read
  // from a field it has not seen before.
  around.innerHTML = `<input number key="qty" ${attributes}>`;
  const input = around.querySelector('input')!;
  input.value = typed;
  input.dispatchEvent(new Event('input', { bubbles: true }));
  input.dispatchEvent(new Event('change', { bubbles: true }));
  expect(screen.heard).toEqual([`qty ${kept}`, `qty ${kept}`]);
});

test('a digit too many is refused wherever it is typed', () => {
  screen.draw(
    html`<div ${label(all('input'))}><input number key="qty" maxlength="3" .value=${'123'} /></div>`,
  );
  const input = screen.get('qty') as HTMLInputElement;
  // Sent while the field still holds 123. The digit then typed in front makes 0123; cutting its
  // end would leave 012, but the old value has to come back.
  input.dispatchEvent(new InputEvent('beforeinput', { bubbles: true, inputType: 'insertText' }));
  input.value = '0123';
  input.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'insertText' }));
  expect(screen.heard).toEqual(['qty 123']);
});

const enter = (field: HTMLElement): void => {
  field.focus();
  for (const name of ['keydown', 'keyup']) {
    // The focus may move during keydown, and a keyboard sends the release to whatever has the
    // focus by then, so the target is looked up anew for both events.
    (document.activeElement ?? field).dispatchEvent(
      new KeyboardEvent(name, { key: 'Enter', bubbles: true, cancelable: true }),
    );
  }
};

test('Enter goes to the next field of the first label that has one, then taps the submit element once', () => {
  screen.draw(html`<form>
    <div ${label(all('tap', 'keyup'))}>
      <input key="a" tabindex="1" /><input key="b" tabindex="2" /><input key="e" tabindex="5" />
    </div>
    <div ${label(all('tap'))}>
      <input key="c" tabindex="3" /><input key="free" type="password" />
      <button key="login" submitButton></button>
    </div>
  </form>`);
  // The next greater tabindex on the whole screen is 3, in the other label. The first label has a
  // greater one too, 5, and wins.
  enter(screen.get('b'));
  expect(document.activeElement).toBe(screen.get('e'));
  // The first label listens for keyup as well, but an Enter that found something to do is not
  // passed on.
  expect(screen.heard).toEqual([]);
  enter(screen.get('e'));
  enter(screen.get('free'));
  enter(screen.get('free'));
  // One tap for each of the three Enters: this way passes neither the guard nor the check for
  // slips.
  expect(screen.heard).toEqual(['login', 'login', 'login']);
});

test('Enter confirms a keypad, whose keys are touched', () => {
  screen.draw(
    html`<form ${label(all('touch'))}><input key="qty" /><button key="ok" submitButton></button></form>`,
  );
  enter(screen.get('qty'));
  // Enter is offered as a tap first and, as this label has no handler for it, as a touch.
  expect(screen.heard).toEqual(['ok']);
});

test('Enter leaves alone what is not seen', () => {
  screen.draw(html`
    <div hidden ${label(all('tap'))}><button key="onOtherPage" submitButton></button></div>
    <div ${label(all('tap'))}><input key="qty" /><button key="next" submitButton></button></div>`);
  enter(screen.get('qty'));
  expect(screen.heard).toEqual(['next']);
});

test('the release of an Enter that was pressed elsewhere is ignored; without a target the screen hears the key', () => {
  screen.draw(html`<div ${label(all('keyup'))}><input key="a" /></div>`);
  // A release without a keydown before it, as when another field moved the focus here. It is
  // dropped entirely, even for the keyup handler.
  screen.get('a').dispatchEvent(new KeyboardEvent('keyup', { key: 'Enter', bubbles: true }));
  expect(screen.heard).toEqual([]);
  enter(screen.get('a'));
  expect(screen.heard).toEqual(['a']);
});

// The button sends change and then input, so the value is heard twice. Emptying leaves "" in a
// text field and 0 in a number field; a scan asks with the key plus "Barcode" and leaves the text
// as it was.
test.each([
  ['text', 'm-clear', 'abc', ['note ', 'note '], ''],
  ['number', 'm-clear', '12', ['note 0', 'note 0'], '0'],
  ['text', 'm-barcode', 'abc', ['noteBarcode', 'note abc', 'note abc'], 'abc'],
])('the button beside a %s field with %s', async (type, className, value, heard, left) => {
  screen.draw(html`<div ${label(all('tap', 'change', 'input'))}>
    <span class=${className}><input type="text" ?number=${type === 'number'} key="note" .value=${value} /><button id="beside"></button></span>
  </div>`);
  screen.element.querySelector<HTMLElement>('#beside')!.click();
  await vi.advanceTimersByTimeAsync(0);
  expect(screen.heard).toEqual(heard);
  expect(screen.get('note')).toMatchObject({ value: left });
  expect(document.activeElement).toBe(screen.get('note'));
});

test('a field with both buttons: the nearer class says what each is for', async () => {
  screen.draw(html`<div ${label({ tap: screen.note, input: screen.note })}>
    <span class="m-barcode">
      <span class="m-clear"><input type="text" key="item" value="abc" /><button id="clear"></button></span>
      <button id="scan"></button>
    </span>
  </div>`);
  // The field lies within both classes. From the scan button the nearest is m-barcode, from the
  // other one m-clear. The change events go unheard, as nobody listens for them here.
  for (const id of ['#scan', '#clear']) screen.element.querySelector<HTMLElement>(id)!.click();
  await vi.advanceTimersByTimeAsync(0);
  expect(screen.heard).toEqual(['itemBarcode', 'item abc', 'item ']);
});

test('AutoHide is switched by its key and by swipes, and stored', async () => {
  // The label writes into this very object, so the new value can be read from it. The key turns 1
  // into 1 - 1 = 0.
  const data = { AutoHide: 1 };
  screen.draw(html`<div ${label({ data, swipe: screen.note })}><button key="AutoHide"></button></div>`);
  await screen.tap('AutoHide');
  expect([data.AutoHide, screen.autoHide]).toEqual([0, 0]);

  const swipe = (from: number, to: number): void => {
    const at = (clientY: number): MouseEventInit => ({ bubbles: true, clientY });
    const mouse = { pointerType: 'mouse', pointerId: 1 };
    screen.get('AutoHide').dispatchEvent(new PointerEvent('pointerdown', { ...at(from), ...mouse }));
    window.dispatchEvent(new PointerEvent('pointerup', { ...at(to), ...mouse }));
  };
  // Not awaited, unlike the key: a swipe passes no guard. Down sets 1 and up sets 0, whatever the
  // value was, and the swipe handler hears of it too.
  swipe(0, 100);
  expect([data.AutoHide, screen.autoHide]).toEqual([1, 1]);
  swipe(100, 0);
  expect([data.AutoHide, screen.autoHide]).toEqual([0, 0]);
  expect(screen.heard).toEqual(['AutoHide down', 'AutoHide up']);
});

test.each([
  ['ltr', [1, -1]],
  ['rtl', [-1, 1]],
])('a swipe to the left, and one to the right, turn pages as people read: %s', (dir, turned) => {
  const heard: number[] = [];
  screen.element.dir = dir;
  screen.draw(html`<p key="page" ${label({ turn: (by) => heard.push(by) })}></p>`);
  // To the left comes first. Read from left to right that is the next page, 1; from right to left
  // it is the previous one, -1.
  for (const to of [-100, 100]) {
    const mouse = { bubbles: true, pointerType: 'mouse', pointerId: 1 };
    screen.get('page').dispatchEvent(new PointerEvent('pointerdown', { clientX: 0, ...mouse }));
    window.dispatchEvent(new PointerEvent('pointerup', { clientX: to, ...mouse }));
  }
  expect(heard).toEqual(turned);
});

test('scroll keys move by a page, however often they are tapped', async () => {
  // With the guard refusing, taps are heard only because scroll keys never ask it.
  screen.isHeld = true;
  screen.draw(html`<section class="screen">
    <div id="itemList"></div>
    <div ${label({ tap: screen.note, scrollItemID: 'itemList' })}><button key="ScrollUp"></button><button key="ScrollDown"></button></div>
  </section>`);
  const target = screen.element.querySelector('#itemList')!;
  // The empty element has nothing to scroll, so its sizes are given: 400 seen of 2000. A step is
  // then 300, which makes 600 after two steps down and 300 after one up.
  Object.defineProperties(target, { clientHeight: { value: 400 }, scrollHeight: { value: 2000 } });
  await screen.tap('ScrollDown');
  await screen.tap('ScrollDown');
  expect(target.scrollTop).toBe(600);
  await screen.tap('ScrollUp');
  expect(target.scrollTop).toBe(300);
  expect(screen.heard).toEqual(['ScrollDown', 'ScrollDown', 'ScrollUp']);
});

/**
 * Far from the start of 1970, because a missing lastTapDate counts as time 0 and a first tap
 * within seconds of that would be refused.
 */
const FIRST = new Date(2026, 2, 2, 8, 0);

// Whole seconds are compared, and 3 is still too soon: 3999 ms rounds down to 3 and is refused,
// 4000 gives 4 and counts. A clock set back by a minute gives -60, which counts.
test.each([
  [0, false],
  [3999, false],
  [4000, true],
  [-60_000, true],
])('a tap %i ms after the one before counts: %s', (passed, counts) => {
  let now = FIRST;
  // acceptTap needs no more than these two members, and it stores the accepted time in lastTapDate
  // itself.
  const screen = { lastTapDate: undefined, now: () => now };
  expect(acceptTap(screen)).toBe(true);
  now = new Date(FIRST.getTime() + passed);
  expect(acceptTap(screen)).toBe(counts);
});
