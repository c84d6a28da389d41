/*
 * Draws two screens that both hold an element with the same id, and checks which of them the
 * button scrolls.
 */
import { html, render } from 'lit';
import { expect, test } from 'vitest';
import { scrollButton } from './scroll.ts';

test('a button scrolls the list of its own screen by a page, and leaves a line in view', () => {
  const screen = (content: unknown) => html`<div class="screen">${content}</div>`;
  const list = html`<div id="itemList"></div>`;
  const key = html`<button ${scrollButton('down', 'itemList')}></button>`;
  render([screen(list), screen([list, key])], document.body);
  const [below, above] = document.querySelectorAll('#itemList');
  Object.defineProperty(above, 'clientHeight', { value: 500 });
  document.querySelector('button')!.click();
  // One page is 500 − 100 = 400 pixels; the first screen's list has the same id and stays at 0.
  expect([below!.scrollTop, above!.scrollTop]).toEqual([0, 400]);
});
