/*
 * Checks which buttons a title bar yields, in what order and with which badges, and how its title
 * is looked up. Both tests set the bar on the active screen of a started app and then ask the
 * title bar state what it would show.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { messages } from '../../base/translations.ts';
import type { Titlebar } from './screen.ts';

messages({
  testTitle: ['Order', 'طلب', 'Commande'],
  QUOtestTitle: ['Quotation', 'عرض سعر', 'Devis'],
});

// Buttons come out as option3, option2, then option1 or else the options menu. A lone 'refresh' is
// dropped because this user's app is not of the supervisor type, and an active smart filter
// without a badge counts as '0'.
test.each<[Titlebar, string[]]>([
  [{}, ['options']],
  [{ hideSetting: true }, []],
  [{ option1: 'save', option2: 'titlebarSearch', option3: 'barcode' }, ['barcode', 'titlebarSearch', 'save']],
  [{ option1: 'save', option2: 'barcode', hideMenuCls: true, hideBarcodeCls: true }, []],
  [{ option3: 'refresh' }, ['options']],
  [{ option3: 'smartFilter', smartFilterActiveCls: true }, ['smartFilter 0', 'options']],
  [{ option3: 'smartFilter', hideRefreshCls: true }, ['options']],
  [{ option2: 'basket', badges: { basket: 3, options: 2 } }, ['basket 3', 'options 2']],
])('%j shows %j', async (titlebar, buttons) => {
  const { app } = await startTestApp({ user: 'sami' });
  app.core.setTitlebar(titlebar);
  const shown = app.core.screens.titlebar.buttons(app.core.activePanel!);
  expect(shown.map(({ key, badge }) => (badge === undefined ? key : `${key} ${badge}`))).toEqual(buttons);
});

test('a title follows the feature and the language; one without a text is shown as it is', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { core } = t.app;
  const screen = core.activePanel!;
  const title = (title: string, featureCode?: string) => {
    screen.featureCode = featureCode;
    core.setTitlebar({ title });
    return core.screens.titlebar.title(screen);
  };
  expect(title('testTitle', 'QUO')).toBe('Quotation');
  // There is no text 'COtestTitle', so the lookup falls back to the plain 'testTitle'.
  expect(title('testTitle', 'CO')).toBe('Order');
  expect(title('Corner Market')).toBe('Corner Market');
  core.changeLanguageTo('fr');
  expect(title('testTitle')).toBe('Commande');
});
