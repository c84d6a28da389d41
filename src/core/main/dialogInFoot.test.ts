import { html } from 'lit';
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { type LabelTap, label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import { type ScreenDefinition, screen } from '../screens/screen.ts';

/** An order: its lines, its total in the foot, and for each line a keypad in the place of that foot. */
class Order extends ScreenController {
  answers: unknown[] = [];

  async onLineTap({ key }: LabelTap): Promise<void> {
    const open = this.dialogInFoot as Pad | undefined;
    if (open) return open.show(key);
    this.answers.push(await this.core.addPanelModal('tolka-testpad', { line: key }));
  }

  titlebarTotal() {
    return num('38.50', 'SAR');
  }
}

class Pad extends ScreenController<{ line: string }, string> {
  typed = '';

  initPanel({ line }: { line: string }): void {
    this.show(line);
  }

  show(line: string): void {
    this.titlebar = { title: line };
    this.typed = '';
  }

  onPadTap({ key }: LabelTap): void {
    if (key === 'ok') this.close(this.typed);
    else this.typed += key;
  }
}

declare global {
  interface Screens {
    'tolka-testorder': Order;
    'tolka-testpad': Pad;
  }
}

const fixtures: Record<string, ScreenDefinition> = {
  'tolka-testorder': screen({
    type: 'order',
    controller: Order,
    view: (order: Order) => html`
      <ul class="body" ${label({ tap: order.onLineTap })}>
        <button class="row" key="Tea">Tea</button><button class="row" key="Rice">Rice</button>
      </ul>
      <footer class="foot"><button key="ok">Next step</button></footer>`,
    titlebar: { title: 'Order' },
  }),
  'tolka-testpad': screen({
    type: 'pad',
    controller: Pad,
    view: (pad: Pad) => html`<form ${label({ tap: pad.onPadTap })}>
      <output>${pad.typed}</output><button key="1">1</button><button key="2">2</button><button key="ok">OK</button>
    </form>`,
    inFoot: true,
  }),
};

vi.mock('../screens/registry.ts', async (original) => {
  const { findScreen } = await original<typeof import('../screens/registry.ts')>();
  return {
    findScreen: (type: string, isDesktop: boolean) => fixtures[type] ?? findScreen(type, isDesktop),
  };
});

/** Stands with the keypad on the first line. */
const start = async (config?: object) => {
  const t = await startTestApp({ user: 'sami' });
  if (config) await t.run(() => t.app.core.addPanelModal('tolka-testorder', config));
  else await t.open('tolka-testorder');
  const { core } = t.app;
  const order = (core.getActiveModal() ?? core.activePanel) as Order;
  await t.tap('Tea');
  return { t, core, order };
};

const COVER = { width: '100%', height: '100%' };

test.each([
  ['a screen', undefined],
  ['a dialog that covers the app', COVER],
])('the list of %s stays live above the dialog in its foot, and drives it', async (_, config) => {
  const { t, order } = await start(config);
  expect(t.shown()).toContain('38.50 SAR');
  expect(t.shown()).not.toContain('Next step');
  await t.tap('1');
  await t.tap('Rice');
  await t.tap('2');
  expect(document.activeElement?.ariaLabel).toBe('Rice');
  await t.tap('ok');
  expect(order.answers).toEqual(['2']);
  expect(document.activeElement?.textContent).toBe('Rice');
  expect(t.shown()).toContain('Next step');
  expect(t.shown()).not.toContain('38.50 SAR');
});

test('back, Escape and the phone’s own back key leave the dialog, then the screen', async () => {
  const { t, core, order } = await start();
  await t.tap('backButton');
  await t.tap('Rice');
  await t.press('Escape', 'Tea');
  await t.tap('Tea');
  await t.run(() => core.screens.titlebar.onBackButtonTap());
  expect([order.answers.length, core.activePanel]).toEqual([3, order]);
  await t.run(() => core.screens.titlebar.onBackButtonTap());
  expect(core.panels).toHaveLength(1);
});

test('back closes what lies on top: a question, the menu below it, the dialog in the foot', async () => {
  const { t, core } = await start();
  t.app.menu.setMenuWidth(1);
  await t.run(() => core.showMessage('CheckData'));
  await t.press('Escape', 'ok');
  expect([t.message(), t.app.menu.isShown]).toEqual([undefined, true]);
  await t.press('Escape', 'closeMenu');
  expect([t.app.menu.isShown, core.modalPanels.length]).toEqual([false, 1]);
  await t.press('Escape', '1');
  expect(core.modalPanels).toEqual([]);
});

test('a question lies above both; they are live again when it is answered', async () => {
  const { t, core } = await start();
  const asked = await t.run(() => core.showConfirmMessage('CheckData'));
  await expect(t.tap('Rice')).rejects.toThrow();
  await t.tap('yes');
  expect(asked.answer).toBe(true);
  await t.tap('Rice');
  expect(core.getActiveModal()?.titlebar?.title).toBe('Rice');
});

test('the dialog goes with its screen', async () => {
  const { t, core, order } = await start();
  await t.open('tolka-customerlist');
  expect([core.modalPanels, order.answers]).toEqual([[], [undefined]]);
  await t.tap('backButton');
  await t.tap('Tea');
  await t.run(() => core.removePanel(order));
  expect(core.modalPanels).toEqual([]);
});
