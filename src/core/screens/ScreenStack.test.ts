import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { html } from 'lit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { label } from '../../kit/label.ts';
import { ScreenController } from './ScreenController.ts';
import { type ScreenDefinition, screen } from './screen.ts';

interface PageConfig {
  refuse?: string;
  failsWhenRestored?: boolean;
  /** What the screen needs before it can be shown. */
  until?: Promise<unknown>;
  isOffSite?: number;
}

/** Notes what the shell asks of it, and says in its configuration how it wants to behave. */
class Page extends ScreenController<PageConfig> {
  calls: unknown[] = [];
  initPanel(config: PageConfig) {
    this.calls.push(['initPanel', config]);
    if (config.failsWhenRestored && this.config.silent) throw new Error('Cannot be restored');
    return config.refuse ? this.refuse(config.refuse) : config.until;
  }
  refreshPanel(config: object) {
    this.calls.push(['refreshPanel', config]);
  }
  onDialogClose(closed: ScreenController) {
    this.calls.push(['onDialogClose', closed.panelCode]);
  }
  onPanelChange() {
    this.calls.push('onPanelChange');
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

declare global {
  interface Screens {
    'tolka-one': Page;
    'tolka-two': Page;
    'tolka-kept': Page;
    'tolka-alsokept': Page;
    'tolka-pick': Page;
  }
}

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

/** For errors that are meant to happen. */
function silenceLog(): void {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
}

test('a code is the identity of its screen: asked for again, it comes to the top and is refreshed', async () => {
  const { t, core } = await open();
  const first = (await core.addPanel('tolka-one', { featureCode: 'A' }))!;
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

test('a screen that needs a moment says so, and leaves the user free meanwhile', async () => {
  const { t, core } = await open();
  let ready!: (value: unknown) => void;
  const until = new Promise((resolve) => {
    ready = resolve;
  });
  const opening = core.addPanel('tolka-one', { until });
  await t.wait(100);
  const app = document.querySelector<HTMLElement>('.app')!;
  expect(app.ariaBusy).toBe('true');
  await core.addPanel('tolka-two');
  ready(undefined);
  await opening;
  await t.wait(100);
  expect([app.ariaBusy, core.panels.map(({ type }) => type)]).toEqual(['false', ['home', 'two', 'one']]);
});

test('what was still opening when he signed out does not open over the login', async () => {
  const { t, core } = await open();
  let ready!: (value: unknown) => void;
  const until = new Promise((resolve) => {
    ready = resolve;
  });
  const opening = core.addPanel('tolka-one', { until });
  await t.run(() => t.app.menu.logout());
  ready(undefined);
  expect(await opening).toBeUndefined();
  await t.wait(100);
  expect([t.message(), core.panels.map(({ type }) => type)]).toEqual([undefined, ['home', 'login']]);
});

test('a view that fails is reported once and can be left', async () => {
  silenceLog();
  const { t, core } = await open();
  const one = (await core.addPanel('tolka-one'))!;
  one.view = () => {
    throw new Error('Nothing to draw');
  };
  core.redraw();
  await t.wait(100);
  expect(t.message()).toBe('UnexpectedError');
  await t.tap('ok');
  await t.tap('backButton');
  expect([t.message(), core.panels.length]).toEqual([undefined, 1]);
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

test('screens of one restriction that were tapped together do not both open', async () => {
  const { core } = await open();
  const config = { PanelRestrictioncode: 'sales' };
  await core.addPanel('tolka-customerlist');
  const opened = await Promise.all(['tolka-one', 'tolka-two'].map((code) => core.addPanel(code, config)));
  expect(opened.filter(Boolean)).toHaveLength(1);
});

test('closing a screen brings back the one below', async () => {
  const { t, core } = await open();
  const one = (await core.addPanel('tolka-one'))!;
  const two = await core.addPanel('tolka-two');

  core.removePanel(two);
  expect(one.calls.at(-1)).toEqual(['onDialogClose', 'tolka-two']);
  await t.tap('backButton');
  expect(core.panels).toHaveLength(1);
});

const hearings = ({ calls }: Page) => calls.filter((call) => call === 'onPanelChange').length;

test('what was saved is told to the screen in sight at once, and to one below when it is looked at again, once', async () => {
  const { t, core } = await open();
  const save = () => t.app.tolka.saveDocument(async () => true);
  const below = (await core.addPanel('tolka-one'))!;
  const above = (await core.addPanel('tolka-two'))!;
  await save();
  await t.wait();
  await save();
  await t.wait();
  expect([below, above].map(hearings)).toEqual([0, 2]);

  // It knows what was saved before it was opened, and closes with what it saves.
  const saving = (await core.addPanel('tolka-alsokept'))!;
  await core.busy('ConfirmInvoice', async () => {
    await save();
    await t.wait();
    core.removePanel(saving);
  });
  await t.wait();
  expect([below, above, saving].map(hearings)).toEqual([0, 3, 0]);
  core.removePanel(above);
  await t.wait();
  expect([below, above].map(hearings)).toEqual([1, 3]);
  await core.addPanel('tolka-two');
  await t.tap('backButton');
  expect(hearings(below)).toBe(1);
});

test('new data reach also a screen whose own work covers the app, since that has to fit them', async () => {
  const { t, core } = await open();
  const one = (await core.addPanel('tolka-one'))!;
  await core.busy('ConfirmInvoice', async () => {
    core.onPanelChange('download', {});
    await t.wait();
    expect(hearings(one)).toBe(1);
  });
});

test('inner pages: each gets its title bar back, and may refuse to be left', async () => {
  const { t, core } = await open();
  const one = (await core.addPanel('tolka-one'))!;
  let mayLeave = false;
  one.titlebar = { title: 'Lines' };
  one.openPage({ name: 'lines' });
  core.setTitlebar({ title: 'Lines', subtitle: 'Corner Market' });
  one.openPage({ name: 'summary', titlebar: { title: 'Summary' }, confirmContainer: async () => mayLeave });
  await t.tap('backButton');
  expect(t.shown()).toContain('Summary');
  mayLeave = true;
  await t.tap('backButton');
  expect(t.shown()).toContain('Lines Corner Market');
  await t.tap('backButton');
  expect(core.panels).toHaveLength(1);
});

test('unsaved work survives a killed app, in the order of the screens', async () => {
  const { t, core } = await open();
  const kept = (await core.addPanel('tolka-kept', { featureCode: 'A' }))!;
  const other = (await core.addPanel('tolka-alsokept'))!;
  core.addRuntime(kept, 'line 1', { Qty: 5 });
  core.addRuntime(other, 'line 2', { Qty: 6 });
  core.removePanel(other);
  await t.wait(1000);

  await t.restart();
  await t.signIn('sami');
  const restored = t.app.core.activePanel!;
  expect(restored).toMatchObject({ panelCode: 'tolka-kept', featureCode: 'A' });
  expect(restored.runtime?.d).toEqual({
    'line 1': { Qty: 5 },
    'line 2': { Qty: 6 },
  });

  await t.tap('backButton');
  await t.wait(1000);
  await t.restart();
  expect(t.app.core.panels.map(({ type }) => type)).toEqual(['home', 'login']);
});

test('what cannot be kept or restored stands in the way of nothing', async () => {
  silenceLog();
  const { t, core } = await open();
  const kept = (await core.addPanel('tolka-kept', { failsWhenRestored: true }))!;
  await core.addPanel('tolka-alsokept');
  await t.wait(1000);
  core.addRuntime(kept, 'itself', { kept });
  await t.app.data.transaction((tx) => tx.setSetting('login', 1));
  expect(core.getIntSetting('login')).toBe(1);

  await t.restart();
  expect(t.message()).toBe('UnexpectedError');
  await t.tap('ok');
  await t.signIn('sami');
  expect(t.shown()).toContain('Sami Haddad');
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

test('a dialog that covers the app has a title bar of its own', async () => {
  const { t, core } = await open();
  const cover = { width: '100%', height: '100%' };
  const opened = core.addPanelModal('tolka-pick', cover);
  await t.wait(100);
  const dialog = core.getActiveModal() as Page;
  dialog.onTitlebarButtonTap = (key: string) => dialog.calls.push(key);
  dialog.openPage({ name: 'second', titlebar: { title: 'Second', option2: 'filter' } });
  await t.tap('filter');
  expect(dialog.calls.at(-1)).toBe('filter');
  await expect(t.tap('options')).rejects.toThrow();
  dialog.openPage({ name: 'third' });
  await t.tap('backButton');
  expect(t.shown()).toContain('Second');
  core.closeModal(dialog);
  await opened;
});

test('a day of work leaves nothing behind of what was closed', async () => {
  const { t, core } = await open();
  const closed: WeakRef<object>[] = [];
  const work = async () => {
    const screen = (await core.addPanel('tolka-one'))!;
    closed.push(new WeakRef(screen));
    const answer = core.addPanelModal('tolka-pick');
    const notice = core.busy('Connecting', () => core.showMessage('CheckData'));
    await t.wait(0);
    closed.push(new WeakRef(core.modalPanels[0]!));
    core.removePanelModal();
    core.removePanelModal();
    await Promise.all([answer, notice]);
    core.removePanel();
    await t.wait(0);
  };
  await work();
  const { length } = document.querySelectorAll('*');
  for (let visit = 0; visit < 50; visit++) await work();
  expect(document.querySelectorAll('*')).toHaveLength(length);
  setFlagsFromString('--expose-gc');
  runInNewContext('gc')();
  // The last ones may still be held by what the test itself has called.
  expect(closed.filter((one) => one.deref()).length).toBeLessThan(5);
});
