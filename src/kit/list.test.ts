/*
 * Draws the list into a real document and checks what a user would meet: rows, taps, selection,
 * scroll position and keyboard focus. A fresh element and 5000 records are set up before each
 * test; helpers draw, tap and read the rows back. Drawing itself is synchronous, but measuring,
 * listening and placing the tab stop follow in a microtask, so tests that need those wait after a
 * draw. The search by typed letters is tested at the end on its own, without a page.
 */
import { html, render } from 'lit';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LabelHost } from './label.ts';
import { type ListFields, ListKeys, type ListOptions, type ListTap, list } from './list.ts';

/**
 * Extends the list's own fields because the list writes `isSelected` and `tab` straight into these
 * records, where the tests read them.
 */
interface Item extends ListFields {
  id: number;
  brand: string;
}

let element: HTMLElement;
let items: Item[];
/**
 * `run` calls the handler at once, so what a tap causes can be checked on the next line without
 * waiting.
 */
const host: LabelHost = {
  now: () => new Date(),
  guardTap: async () => true,
  setAutoHide: () => {},
  run: (handler) => void handler(),
};

/**
 * The options are spread last, so `rows: undefined` displaces the default records and lets a
 * `store` supply them.
 */
const draw = (options: Partial<ListOptions<Item>> = {}): void => {
  const row = (item: Item) =>
    html`<button class="row">${item.id}<i key="info"></i><i key="tab2"></i></button>`;
  render(html`<div class="body">${list<Item>({ rows: items, row, ...options })}</div>`, element, { host });
};
/**
 * Reads rows in the order of the page, which during scrolling differs from the order of the
 * records.
 */
const rows = (): string[] => [...element.querySelectorAll('li')].map((row) => row.textContent!.trim());
/**
 * `index` counts the `li` elements drawn at the moment, heads of groups included, not the records.
 */
const tap = (index: number, part = 'button'): void =>
  element.querySelectorAll('li')[index]!.querySelector<HTMLElement>(part)!.click();
/**
 * A timer fires only after the pending microtasks, and so after the list has measured its rows and
 * attached its listeners.
 */
const settle = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  // Whatever ran before in this process may have scrolled the page.
  document.documentElement.scrollTop = 0;
  element = document.createElement('div');
  document.body.append(element);
  // Each id equals its index, and brands alternate, so a filter by brand leaves exactly 2500.
  items = Array.from({ length: 5000 }, (_, id) => ({ id, brand: id % 2 ? 'odd' : 'even' }));
});

afterEach(() => {
  // Lit must take the list out itself, so that the directive is disconnected and stops observing
  // the scroller. Removing the element alone would not tell it.
  render(null, element);
  element.remove();
});

test('draws the first of thousands of rows, as a list that says how long it is', async () => {
  draw();
  await settle();
  expect(rows().slice(0, 3)).toEqual(['0', '1', '2']);
  expect(rows().length).toBeLessThan(200);
  expect(element.querySelector('ul > li')!.getAttribute('aria-setsize')).toBe('5000');
});

test('follows its store, down to the blank state', async () => {
  const blank = html`<p>Nothing found</p>`;
  const store = { rows: items as readonly Item[] };
  draw({ rows: undefined, store, blank });
  // The store stays the same object without a version: the new array is what tells the list that
  // records have changed.
  store.rows = [items[7]!, items[3]!];
  draw({ rows: undefined, store, blank });
  expect(rows()).toEqual(['7', '3']);
  store.rows = [];
  draw({ rows: undefined, store, blank });
  expect(element.textContent).toContain('Nothing found');
  expect(rows()).toEqual([]);
});

// The second record of a key gets a key made from its index: 0, 2, 0, 0 become "0", "2", "0 at 2"
// and "0 at 3". The second round reuses the rows of 0 and 2 at other places, so they also have to
// be put in order.
test('a record that is there twice is drawn twice, in any order', () => {
  const key = ({ id }: Item) => id;
  for (const ids of [
    [0, 2, 0, 0],
    [1, 0, 1, 2, 2],
  ]) {
    items = ids.map((id) => ({ id, brand: '' }));
    draw({ key });
    expect(rows()).toEqual(ids.map(String));
  }
});

test('a tap tells the record and the inner key; a tab key turns the page of the row instead', async () => {
  const heard: ListTap<Item>[] = [];
  draw({ tap: (event) => heard.push(event) });
  await settle();
  tap(1);
  tap(2, '[key=info]');
  tap(2, '[key=tab2]');
  expect(heard.map(({ key, record, index }) => [key, record.id, index])).toEqual([
    ['', 1, 1],
    ['info', 2, 2],
  ]);
  // The page is written into the record and `tap` is not called, which is why only two taps were
  // heard.
  expect(items[2]!.tab).toBe(2);
});

test('selecting marks the record and unmarks the one before', async () => {
  const select = vi.fn();
  const deselect = vi.fn();
  draw({ select, deselect });
  await settle();
  tap(1);
  tap(4);
  // Tapping the selected record again calls neither handler.
  tap(4);
  expect([items[1]!.isSelected, items[4]!.isSelected]).toEqual([0, 1]);
  expect(select.mock.calls.flat()).toEqual([items[1], items[4]]);
  expect(deselect.mock.calls.flat()).toEqual([items[1]]);
  draw({ seek: { record: items[0]! } });
  expect([items[0]!.isSelected, items[4]!.isSelected]).toEqual([1, 0]);
});

// Wishes are compared as objects, not by content: the same `top` leaves the view at 500, while a
// new empty object moves it up again.
test('a wish to see the top is granted once, and again when it is made again', async () => {
  const scroller = document.documentElement;
  const drawAt = async (position: number, seek: ListOptions<Item>['seek']): Promise<number> => {
    scroller.scrollTop = position;
    draw({ seek });
    await settle();
    return scroller.scrollTop;
  };
  const top = {};
  expect(await drawAt(500, top)).toBe(0);
  expect(await drawAt(500, top)).toBe(500);
  expect(await drawAt(500, {})).toBe(0);
});

// The view returns to the top only if fewer than three quarters of the records remain and the
// first visible row is another one. 4997 of 5000 are enough to stay; 40 are not, but the first
// visible row is the same; 2500 odd ones fail both.
test.each([
  ['a few records are removed', () => items.toSpliced(0, 3), 500],
  ['the records below are folded away', () => items.slice(0, 40), 500],
  ['a search has cut the list short', () => items.filter(({ brand }) => brand === 'odd'), 0],
])('where the view stands when %s', async (_, rows, expected) => {
  const scroller = document.documentElement;
  draw();
  await settle();
  scroller.scrollTop = 500;
  // Sent by hand so that the list knows its first visible row before the records change.
  scroller.dispatchEvent(new Event('scroll'));
  await settle();
  draw({ rows: rows() });
  await settle();
  expect(scroller.scrollTop).toBe(expected);
});

test('is one stop for the Tab key, with keys that go from row to row; fields keep theirs', async () => {
  const row = (item: Item) =>
    html`<div class="row"><button>${item.id}</button><input value=${item.id} /></div>`;
  const press = (key: string): string => {
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
    document.activeElement!.dispatchEvent(event);
    return document.activeElement!.closest('li')!.dataset.index!;
  };
  const stops = () => [...element.querySelectorAll('button')].filter(({ tabIndex }) => tabIndex === 0);
  draw({ row });
  await settle();
  expect(stops().map(({ textContent }) => textContent)).toEqual(['0']);

  stops()[0]!.focus();
  // Steps are held between 0 and 4999, so the first and last key change nothing. For End the list
  // draws row 4999 at once, since only a row on the page can take the focus.
  expect(['ArrowUp', 'ArrowDown', 'ArrowDown', 'ArrowUp', 'End', 'ArrowDown'].map(press)).toEqual(
    ['0', '1', '2', '1', '4999', '4999'], // the last was not drawn before
  );
  expect(stops()).toEqual([document.activeElement]);

  element.querySelector('input')!.focus();
  expect(press('ArrowDown')).toBe('0');
  expect(element.querySelector('input')!.tabIndex).toBe(0);

  draw({
    row: (item: Item) => html`<div><button class="lead">picture</button><button>${item.id}</button></div>`,
  });
  await settle();
  element.querySelector('button')!.focus();
  press('ArrowDown');
  expect(document.activeElement!.textContent).toBe('1');

  // A new wish forgets the focused row only when the focus is outside the list; otherwise that row
  // would stay the stop instead of the selected one.
  (document.activeElement as HTMLElement).blur();
  draw({ row, seek: { record: items[3]! } });
  await settle();
  expect(stops().map(({ textContent }) => textContent)).toEqual(['3']);
});

test('when a row is removed, the Tab key comes to the one that takes its place', async () => {
  draw();
  await settle();
  element.querySelectorAll<HTMLElement>('li button')[2]!.focus();
  // The list looks for the key of the focused row, then of the next, then of the one before: 2 is
  // gone, so 3 is taken.
  items = items.filter(({ id }) => id !== 2);
  draw();
  await settle();
  expect(element.querySelector('[tabindex="0"]')!.textContent).toBe('3');
});

test('groups open at a tap, and for a record that the screen selects', async () => {
  items.length = 6;
  const groups: ListOptions<Item>['groups'] = {
    by: ({ brand }) => brand,
    head: ({ key, rows, isOpen }) => html`<button aria-expanded=${isOpen}>${key} ${rows.length}</button>`,
  };
  draw({ groups });
  await settle();
  expect(rows()).toEqual(['even 3', 'odd 3']);
  tap(0);
  // A tap only notes that the group is to open; the heads and records are put together anew by the
  // next draw.
  draw({ groups });
  expect(rows()).toEqual(['even 3', '0', '2', '4', 'odd 3']);
  tap(0);
  draw({ groups, seek: { record: items[3]! } });
  expect(rows()).toEqual(['even 3', 'odd 3', '1', '3', '5']);
});

test('only the rows that come into view are drawn on the way through the list', async () => {
  const row = vi.fn((item: Item) => html`<button class="row">${item.id}</button>`);
  draw({ row });
  await settle();
  const shown = rows();
  row.mockClear();
  const first = element.querySelector<HTMLElement>('li button')!;
  first.focus();
  first.dispatchEvent(new KeyboardEvent('keydown', { key: 'End', bubbles: true }));
  await settle();
  expect(rows()).toContain('4999');
  expect(row).toHaveBeenCalled();
  // Rows that stay on the page during a redraw keep their content, so `row` is not called for them
  // again.
  expect(row.mock.calls.filter(([{ id }]) => shown.includes(`${id}`))).toEqual([]);
});

const scrollTo = (position: number): void => {
  document.documentElement.scrollTop = position;
  document.documentElement.dispatchEvent(new Event('scroll'));
};

test('scrolling builds no rows: those that have left show others, and stand in their order again when it ends', async () => {
  draw();
  await settle();
  const elements = new Set(element.querySelectorAll('li'));
  for (const position of [500, 1500, 2000, 700, 90_000]) scrollTo(position);
  const shown = [...element.querySelectorAll('li')];
  expect(shown.filter((row) => !elements.has(row)).length).toBeLessThan(10); // the first ones had none above them
  scrollTo(91_000);
  const numbers = () => rows().map(Number);
  expect(numbers()).not.toEqual(numbers().toSorted((a, b) => a - b));
  await vi.waitFor(() => expect(numbers()).toEqual(numbers().toSorted((a, b) => a - b)), 60_000);
  // Holds for rows up to about 60 pixels high: 91,000 / 60 is 1516, less 5 drawn above the view.
  expect(numbers()[0]).toBeGreaterThan(1500);
});

test('a row that a finger is on, or that holds something typed, never shows another record', async () => {
  const row = ({ id }: Item) => (id === 3 ? html`<input />` : html`<button class="row">${id}</button>`);
  draw({ row });
  await settle();
  const [pressed, , , typed] = element.querySelectorAll('li');
  pressed!.querySelector('button')!.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  typed!.querySelector('input')!.value = '12';
  scrollTo(90_000);
  // Both are removed rather than handed to a coming record, so record 3 later gets a new, empty
  // field.
  expect([pressed!.isConnected, typed!.isConnected]).toEqual([false, false]);
  scrollTo(0);
  expect(element.querySelector('input')!.value).toBe('');
});

test('what takes the place of other records has rows of its own, so that no thumb presses it unseen', async () => {
  draw();
  await settle();
  const before = new Set(element.querySelectorAll('li'));
  // A draw by the screen removes rows whose records are gone; only redraws of the list itself, as
  // in scrolling, reuse them.
  draw({ rows: items.slice(1000, 1010) });
  expect([...element.querySelectorAll('li')].filter((row) => before.has(row))).toEqual([]);
});

afterEach(() => void vi.useRealTimers());

test('letters lead to a name, the same letter to the next one, and a pause begins anew', () => {
  vi.useFakeTimers();
  const names = ['Maya', 'Sami', 'Émile', 'Muna', 'Sara', 'أحمد'];
  const keys = new ListKeys();
  let at = 0;
  const type = (letter: string): string => {
    // A key that leads nowhere leaves the user in place, as the "x" at the end does.
    at = keys.lead(letter, { index: at, length: names.length, page: 3, names: () => names }) ?? at;
    return names[at]!;
  };
  // "s" looks beyond Maya and finds Sami; "sa" starts at the current name, which still fits; "sar"
  // goes on to Sara.
  expect([...'sar'].map(type)).toEqual(['Sami', 'Sami', 'Sara']);
  // The fake clock also moves `Date.now`, and 2000 milliseconds exceed the pause of 1000, so the
  // next letter starts a new name.
  vi.advanceTimersByTime(2000);
  expect([...'mmm'].map(type)).toEqual(['Maya', 'Muna', 'Maya']);
  vi.advanceTimersByTime(2000);
  expect([...'em'].map(type)).toEqual(['Émile', 'Émile']);
  vi.advanceTimersByTime(2000);
  expect([...'اx'].map(type)).toEqual(['أحمد', 'أحمد']);
});
