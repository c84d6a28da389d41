/*
 * Takes `listFilter` through a running test app while it is hidden, filled and emptied again; the
 * filter object lives in the test, since `listFilter` draws it and leaves each change to the
 * events.
 */
import { html } from 'lit';
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { type ListFilter, listFilter } from './listFilter.ts';

test('the field above a list is there when it is asked for, and can be emptied', async () => {
  const t = await startTestApp({ user: 'sami' });
  const screen = t.app.core.activePanel!;
  const filter: ListFilter = { isShown: false, filterText: '', status: { label: 'State', value: '' } };
  const events = {
    input: ({ value }: { value: string }) => void Object.assign(filter, { filterText: value }),
    tap: ({ key }: { key: string }) => void (key === 'Clear' && Object.assign(filter, { filterText: '' })),
  };
  screen.view = () => html`<div class="body">${listFilter(screen, filter, events)}</div>`;
  await t.run(() => t.app.core.redraw());
  // While `isShown` is false nothing is drawn, so the key cannot be found.
  await expect(t.tap('Status')).rejects.toThrow('no "Status"');
  await t.run(() => void Object.assign(filter, { isShown: true }));
  await t.type('filterText', 'tea');
  expect(filter.filterText).toBe('tea');
  // This key is drawn once there is a text or a status.
  await t.tap('Clear');
  expect(filter.filterText).toBe('');
});
