import { html } from 'lit';
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { label } from '../../kit/label.ts';
import { ScreenController } from './ScreenController.ts';
import { type ScreenDefinition, screen } from './screen.ts';

/** Notes what the shell asks of it, and says in its configuration how it wants to behave. */
class Page extends ScreenController<{ refuse?: string; isOffSite?: number }> {
  calls: unknown[] = [];
  initPanel(config: { refuse?: string }) {
    this.calls.push(['initPanel', config]);
    return config.refuse ? this.refuse(config.refuse) : false;
  }
  refreshPanel(config: object) {
    this.calls.push(['refreshPanel', config]);
  }
  onDialogClose(closed: ScreenController) {
    this.calls.push(['onDialogClose', closed.panelCode]);
  }
}

const page = (type: string, rest: Partial<ScreenDefinition<Page>> = {}): ScreenDefinition =>
  screen({
    type,
    controller: Page,
    view: (one: Page) =>
      html`<div class="body" ${label({ tap: ({ key }) => one.close(key) })}>${one.page?.name ?? one.panelCode}<button key="pick">Pick</button></div>`,
    titlebar: { title: type },
    ...rest,
  });

const fixtures: Record<string, ScreenDefinition> = {
  'tolka-one': page('one'),
  'tolka-two': page('two'),
  'tolka-customerlist': page('customerlist'),
  'tolka-kept': page('kept', { enableRuntime: true }),
  'tolka-alsokept': page('alsokept', { enableRuntime: true, enableRuntimeCode: 'tolka-kept' }),
  'tolka-pick': page('pick'),
};

vi.mock('./registry.ts', async (original) => {
  const { findScreen } = await original<typeof import('./registry.ts')>();
  return {
    findScreen: (type: string, isDesktop: boolean) => fixtures[type] ?? findScreen(type, isDesktop),
  };
});

const open = async (user = 'sami') => {
  const t = await startTestApp({ user });
  return { t, core: t.app.core };
};

test('a code is the identity of its screen: asked for again, it comes to the top and is refreshed', async () => {
  const { t, core } = await open();
  const first = (await core.addPanel('tolka-one', { featureCode: 'A' })) as Page;
  await core.addPanel("tolka-one.{featureCode:'B',isOffSite: 1}");
  expect(core.activePanel).toMatchObject({ featureCode: 'B', config: { isOffSite: 1 } });

  expect(await core.addPanel('tolka-one', { featureCode: 'C' })).toBeUndefined();
  expect(core.activePanel).toBe(first);
  expect(first.calls.at(-1)).toEqual(['refreshPanel', { featureCode: 'C' }]);
  expect(core.panels).toHaveLength(3);
  await t.wait(100);
  expect(t.shown()).toContain('tolka-one');
});

test('an answer of any kind shows a screen, a refusal says why and leaves the stack alone', async () => {
  const { t, core } = await open();
  expect(await core.addPanel('tolka-one')).toBeDefined();
  expect(await core.addPanel('tolka-two', { refuse: 'CheckData' })).toBeUndefined();
  await t.wait(100);
  expect(t.message()).toBe('CheckData');
  expect(core.panels).toHaveLength(2);
});

test('two quick taps open one screen', async () => {
  const { core } = await open();
  await Promise.all([core.addPanel('tolka-one'), core.addPanel('tolka-one')]);
  expect(core.panels).toHaveLength(2);
});

test.each([
  { on: 'tolka-one', next: 'tolka-two', opens: false },
  { on: 'tolka-customerlist', next: 'tolka-two', opens: false },
  { on: 'tolka-customerlist', next: 'tolka-two.{isOffSite:1,CustomerID:5}', opens: true },
])('screens of one restriction: $next on $on opens: $opens', async ({ on, next, opens }) => {
  const { t, core } = await open();
  await core.addPanel(on, { PanelRestrictioncode: 'sales' });
  const config = { PanelRestrictioncode: 'sales' };
  expect(Boolean(await core.addPanel(next, config))).toBe(opens);
  await t.wait(100);
  expect(t.message()).toBe(opens ? undefined : 'closeOpenPanel');
});

test('closing a screen brings back the one below and drops what only it needed', async () => {
  const { t, core } = await open();
  const one = (await core.addPanel('tolka-one')) as Page;
  const two = await core.addPanel('tolka-two');
  const stores = { dropped: t.app.data.createStore([{ Id: 1 }]), kept: t.app.data.createStore([{ Id: 1 }]) };
  stores.kept.keepStore = true;

  core.removePanel(two);
  expect(one.calls.at(-1)).toEqual(['onDialogClose', 'tolka-two']);
  await t.tap('backButton');
  expect(core.panels).toHaveLength(1);
  expect([stores.dropped.totalCount, stores.kept.totalCount]).toEqual([0, 1]);
});

test('inner pages: each gets its title bar back, and may refuse to be left', async () => {
  const { t, core } = await open();
  const one = (await core.addPanel('tolka-one')) as Page;
  let mayLeave = false;
  one.openPage({ name: 'lines', titlebar: { title: 'Lines' } });
  one.openPage({ name: 'summary', titlebar: { title: 'Summary' }, confirmContainer: async () => mayLeave });
  await t.tap('backButton');
  expect(t.shown()).toContain('Summary');
  mayLeave = true;
  await t.tap('backButton');
  expect(t.shown()).toContain('Lines');
  await t.tap('backButton');
  expect(core.panels).toHaveLength(1);
});

test('unsaved work survives a killed app, in the order of the screens', async () => {
  const { t, core } = await open();
  const kept = (await core.addPanel('tolka-kept', { featureCode: 'A' })) as Page;
  const other = (await core.addPanel('tolka-alsokept')) as Page;
  core.addRuntime(kept, 'line 1', { Qty: 5 });
  core.addRuntime(other, 'line 2', { Qty: 6 });
  core.removePanel(other);
  await t.wait(1000);

  await t.restart();
  await t.signIn('sami');
  const restored = t.app.core.activePanel!;
  expect(restored).toMatchObject({ panelCode: 'tolka-kept', featureCode: 'A' });
  expect(t.app.core.screens.runtime.entry(restored)?.d).toEqual({
    'line 1': { Qty: 5 },
    'line 2': { Qty: 6 },
  });

  await t.tap('backButton');
  await t.wait(1000);
  await t.restart();
  expect(t.app.core.panels.map(({ type }) => type)).toEqual(['home', 'login']);
});

test('a dialog answers its opener; dismissed or replaced, it answers nothing', async () => {
  const { t, core } = await open();
  const answers: unknown[] = [];
  const ask = () => core.addPanelModal('tolka-pick').then((answer) => answers.push(answer));
  void ask();
  await t.tap('pick');
  void ask();
  await t.wait(100);
  void ask();
  await t.wait(100);
  expect(core.modalPanels).toHaveLength(1);
  core.removePanelModal();
  await t.wait(100);
  expect(answers).toEqual(['pick', undefined, undefined]);
});

test('a scan closes a notice and goes to the screen below it', async () => {
  const { t, core } = await open();
  const one = (await core.addPanel('tolka-one')) as Page;
  one.readBarcode = (text: string) => one.calls.push(text);
  void core.showMessage('CheckData');
  await t.wait(100);
  await t.scan(' 628 ');
  core.readBarcode('too soon');
  expect(t.message()).toBeUndefined();
  expect(one.calls.at(-1)).toBe('628');
});
