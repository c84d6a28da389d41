import { describe, expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { ScreenDefinition } from '../../core/screens/screen.ts';
import type { KeypadCode } from '../pad/pad.ts';
import { padValue } from '../pad/pad.ts';
import testOrder, { type TestLine, type TestOrder } from './testOrder.ts';
import { UnitQuantity } from './UnitQuantity.ts';
import type { KeypadField, QuantityEntry } from './UnitQuantityConfig.ts';

vi.mock('../../core/screens/registry.ts', async (original) => {
  const { findScreen } = await original<typeof import('../../core/screens/registry.ts')>();
  return {
    findScreen: async (type: string, isDesktop: boolean): Promise<ScreenDefinition | undefined> =>
      type === 'tolka-testorder' ? testOrder : findScreen(type, isDesktop),
  };
});

test('a field that is tapped after "ok" does not hold up the end', async () => {
  const { t, order, tap } = await openOrder();
  let answer = (_isTaken: boolean): void => {};
  vi.spyOn(order.keypad.config.fieldList[0]!, 'confirm').mockImplementationOnce(
    () => new Promise<boolean>((resolve) => (answer = resolve)),
  );
  await t.tap('item', 'Still water 200 ml');
  await tap('1 ok field1');
  answer(true);
  await t.wait();
  expect([order.keypad.target, t.message()]).toEqual([undefined, undefined]);
});

test('a keypad that could not be loaded is there with the next tap', async () => {
  const { t, tap, sold } = await openOrder();
  vi.spyOn(console, 'error').mockReturnValueOnce();
  vi.spyOn(t.app.core, 'addPanelModal').mockRejectedValueOnce(new Error('no network'));
  await t.tap('item', 'Still water 200 ml');
  expect(t.message()).toBe('UnexpectedError');
  await t.tap('ok');
  await t.tap('item', 'Still water 200 ml');
  await tap('1 ok');
  expect(sold()).toEqual([12, 0, 0]);
});

const SOLD = {
  fieldName: 'InvoiceItemQty',
  fieldType: 'unitQty',
  title: 'Sold',
  confirm: () => true,
} as const;

/** Before the items of the van: water in boxes of 12 and cartons of 4 boxes, of which there are many. */
async function openOrder(settings = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.open('tolka-testorder');
  const order = t.app.core.activePanel as TestOrder;
  const lines = order.itemStore.rows as TestLine[];
  for (const line of lines) line.VanQty = 1000;
  const tap = async (keys: string) => {
    for (const key of keys.split(' ')) await t.tap(key);
  };
  return { t, order, lines, tap, sold: () => lines.slice(0, 3).map((line) => line.InvoiceItemQty) };
}

test('who types boxes beside a carton that was there sees what it comes to', async () => {
  const { t, sold, tap } = await openOrder();
  await t.tap('item', 'Still water 200 ml');
  await tap('5 ok');
  await t.tap('item', 'Still water 200 ml');
  expect(t.shown()).toMatch(/ 5 pk .*Carton 1 48 pc Pack 1 12 pc/);
  await tap('3');
  expect(t.shown()).toMatch(/\d ct( \d+ p[kc])* left 7 pk .*Carton 1 stays Pack 3 12 pc/);
  await tap('dot 2');
  expect(t.shown()).toContain(' 86 pc');
  await tap('ok');
  expect(sold()[0]).toBe(86);
});

test('a salesman goes down his list, tapping digits', async () => {
  const { t, order, lines, tap, sold } = await openOrder();
  await t.tap('item', 'Still water 200 ml');
  expect(t.shown()).toContain('12 pc');
  await tap('2 dot 5 down 1 0 down ok');
  expect(sold()).toEqual([29, 120, 0]);
  expect(order.keypad.itemRecord).toBeUndefined();
  await expect(order.keypad.closed).resolves.toBe(true);

  await t.tap('item', 'Still water 200 ml');
  expect(t.shown()).toMatch(/Pack 2 12 pc Piece 5/);
  await tap('7 cancel');
  expect(lines[0]!.InvoiceItemQty).toBe(29);
});

test('a refused value stays with what was typed', async () => {
  const { t, lines, tap, sold } = await openOrder();
  lines[0]!.VanQty = 30;
  await t.tap('item', 'Still water 200 ml');
  await tap('3 ok');
  expect(t.message()).toBe('QtyOverVan');
  await tap('ok down');
  expect(t.message()).toBe('QtyOverVan');
  await tap('ok 2 ok');
  expect(sold()).toEqual([24, 0, 0]);
});

test('nothing typed is lost by a tap on another row, another field or a scan', async () => {
  const { t, lines, tap, sold } = await openOrder();
  await t.tap('item', 'Still water 200 ml');
  await tap('1');
  await t.tap('item', 'Still water 600 ml');
  await tap('2');
  await t.scan(lines[1]!.ItemUnitBarcode2!);
  await t.scan(lines[1]!.ItemUnitBarcode2!);
  expect(sold()).toEqual([12, 24, 24]);
  expect(t.shown()).toContain('2 pk');
  await tap('3 field1');
  expect(sold()).toEqual([12, 36, 24]);
});

test('the opener is asked once, however often "ok" is tapped; what is typed meanwhile comes after', async () => {
  const { t, order, lines } = await openOrder();
  const answers: ((isTaken: boolean) => void)[] = [];
  vi.spyOn(order.keypad.config.fieldList[0]!, 'confirm').mockImplementation(
    () => new Promise<boolean>((resolve) => answers.push(resolve)),
  );
  const { keypad } = order;
  await keypad.show(lines[0]!);
  for (const key of ['1', 'down', 'down', 'ok'] as const) void keypad.press(key);
  keypad.focusUnit(lines[1]!.ItemUnitID3!);
  for (const key of ['4', '5'] as const) void keypad.press(key);
  await t.wait();
  expect([answers.length, keypad.itemRecord]).toEqual([1, lines[0]]);
  answers[0]!(true);
  await t.wait();
  expect([answers.length, keypad.itemRecord, keypad.pad.texts]).toEqual([1, lines[1], ['0', '0', '45']]);
});

test('serials are chosen, one by one or all; batches are counted', async () => {
  const { t, order, lines, tap } = await openOrder();
  const line = (name: string) => lines.find((one) => one.ItemNameLan1?.startsWith(name))!;
  const dispensers = line('Hot and cold');
  await t.run(() => order.keypad.show(dispensers, 'InvoiceItemQty', { feature: 'invoice' }));
  expect(t.shown()).toContain('0 of 5 chosen');
  await t.tap('entry', 'WD-4712');
  await t.tap('entry', 'WD-4714');
  expect(dispensers.InvoiceItemQty).toBe(2);

  // Of the others one has been given away, and from the next on the opener refuses.
  dispensers.invoiceItemSerial[0]!.InvoiceBonusQty = 1;
  const confirm = vi.spyOn(order.keypad.config.fieldList[0]!.list!.Serial!, 'confirm');
  confirm.mockImplementation(() => 'endRun');
  await tap('SelectAll yes');
  expect(confirm.mock.calls.map(([, index, value, isBulk]) => [index, value, isBulk])).toEqual([
    [2, 1, true],
  ]);

  await t.run(() => order.keypad.show(line('Fresh milk 1 L')));
  await tap('4');
  await t.tap('entry', 'L20260205');
  await tap('5 ok');
  expect(line('Fresh milk 1 L').InvoiceItemQty).toBe(9);
});

test('what was searched for can be taken back, also where there are few serials', async () => {
  const { t, order, lines } = await openOrder();
  const one = lines.find(({ ItemTypeID }) => ItemTypeID === 6)!;
  const serials = Array.from({ length: 12 }, (_, index) => ({ ItemBatch: `SN${index}`, InvoiceItemQty: 0 }));
  const [many, few] = [serials, serials.slice(0, 2)].map((invoiceItemSerial) => ({
    ...one,
    invoiceItemSerial,
  }));
  await t.run(() => order.keypad.show(many!, 'InvoiceItemQty', { feature: 'invoice' }));
  await t.type('Search', 'SN11');
  await t.run(() => order.keypad.show(few!));
  await t.type('Search', '');
  await t.tap('entry', 'SN1');
  expect(few!.InvoiceItemQty).toBe(1);
});

test('earlier prices are those of the item in the keypad, and nobody has to wait for them', async () => {
  const { t, order, lines, tap } = await openOrder();
  const never = new Promise<never>(() => {});
  const priceHistory = async ({ ItemID }: TestLine) =>
    ItemID === lines[2]!.ItemID ? never : [{ OrderItemQty: 1, itemPriceWthDisc: ItemID }];
  const { itemStore } = order;
  const keypad = new UnitQuantity<TestLine>(order, { itemStore, priceHistory, fieldList: [SOLD] });
  await t.run(() => keypad.show(lines[0]!));
  await tap('featurePriceHistory down');
  expect(keypad.priceHistory).toMatchObject([{ itemPriceWthDisc: lines[1]!.ItemID }]);
  await tap('down featurehome 5');
  expect(keypad.pad.texts).toEqual(['5', '0', '0']);
});

test('of many fields a rarer one is named once, beside its number', async () => {
  const { t, order, lines, tap } = await openOrder();
  const field = {
    fieldName: 'InvoiceBonusQty',
    fieldType: 'int',
    title: 'Counted',
    confirm: () => true,
  } as const;
  const keypad = new UnitQuantity<TestLine>(order, { fieldList: [SOLD, SOLD, SOLD, field] });
  await t.run(() => keypad.show(lines[0]!));
  await tap('otherFields');
  await t.pick('Counted');
  expect(t.shown().match(/Counted/g)).toHaveLength(1);

  // In haste: the keypad closes before the list of fields is there.
  await tap('1');
  for (const key of ['ok', 'otherFields'])
    t.keyed.find((element) => element.getAttribute('key') === key)!.click();
  await t.wait();
  expect([keypad.target, t.message()]).toEqual([undefined, undefined]);
});

test('only quantities of plain items may have to be scanned', async () => {
  const { t, order, lines } = await openOrder();
  const keypad = new UnitQuantity<TestLine>(order, { HideNumberLabel: 1, fieldList: [SOLD] });
  const canType = [];
  for (const type of [1, 8]) {
    await t.run(() => keypad.show(lines.find(({ ItemTypeID }) => ItemTypeID === type)!));
    canType.push(keypad.target!.canType);
  }
  expect(canType).toEqual([false, true]);
});

test.each([
  ['tolka-unitquantity', '5 ok'],
  ['tolka-numberentry', 'delete 5 ok'],
] as const)('in %s a value that is typed as it was has been checked all the same', async (code, keys) => {
  const { t, order, lines, tap } = await openOrder();
  const confirm = vi.fn(() => true);
  const field = { fieldName: 'InvoiceBonusQty', fieldType: 'int', title: 'Counted', confirm } as const;
  const config = { confirmsUnchanged: () => true, fieldList: [field] };
  lines[0]!.InvoiceBonusQty = 5;
  const keypad = new UnitQuantity<TestLine>(order, config, code);
  await t.run(() => keypad.show(lines[0]!));
  await tap(keys);
  expect(confirm).toHaveBeenCalledOnce();
});

test('a quantity is made up of days, which are added, counted and removed', async () => {
  const { t, order, lines, tap } = await openOrder();
  const line = lines[0]! as TestLine & { trackingItemBeforeQty: QuantityEntry[] };
  line.trackingItemBeforeQty = [];
  const sum = () =>
    line.trackingItemBeforeQty.reduce((all, { InvoiceItemQty }) => all + Number(InvoiceItemQty), 0);
  const keypad = new UnitQuantity<TestLine>(order, {
    confirmsUnchanged: () => true,
    fieldList: [
      {
        fieldName: 'InvoiceItemQty',
        fieldType: 'unitQty',
        title: 'Before',
        disableNumpad: true,
        confirm: () => true,
        list: {
          feature: 'tracking',
          BeforeQty: {
            dates: { date2: ['Expires', 'ينتهي', 'Expire'] },
            add: (_line, { date2 }) =>
              !!line.trackingItemBeforeQty.push({ ItemQtyDate: date2, InvoiceItemQty: 0 }),
            canRemove: true,
            confirm: (_line, index, value) => {
              if (value < 0) line.trackingItemBeforeQty.splice(index, 1);
              else line.trackingItemBeforeQty[index]!.InvoiceItemQty = value;
              line.InvoiceItemQty = sum();
              return true;
            },
          },
        },
      },
    ],
  });
  await t.run(() => keypad.show(line));
  expect(keypad.target!.canType).toBe(false);
  await tap('featuretracking ok featuretracking addFeature addFeature 5');
  await t.tap('entry', '0 pc');
  await tap('7 ok');
  expect([line.InvoiceItemQty, keypad.feature]).toEqual([12, 'home']);
  await tap('featuretracking');
  await t.tap('entry', '7 pc');
  await t.tap('deleteFeature', '5 pc');
  expect(keypad.target!.canType).toBe(true);
  await tap('cancel');
  expect(line.InvoiceItemQty).toBe(7);
});

test('what is sold by weight can be counted in units of its own', async () => {
  const { t, order, lines, tap } = await openOrder();
  const chicken = lines.find(({ IsCWItem }) => IsCWItem)!;
  const confirm = vi.fn(() => true);
  const field = { fieldName: 'InvoiceBonusQty', fieldType: 'unitQty', title: 'Pieces', confirm } as const;
  const keypad = new UnitQuantity<TestLine>(order, { fieldList: [{ ...field, UseItemCWUnitList: true }] });
  const asked = await t.run(() => keypad.ask(chicken));
  expect(t.shown()).toMatch(/Whole chicken Pieces Carton – 10 pc Piece –/);
  await tap('3 ok');
  expect([asked.answer, confirm.mock.lastCall]).toEqual([true, [chicken, 3]]);
});

test('who dismisses the keypad while the opener thinks is not brought back by his answer', async () => {
  const { t, order, lines, tap } = await openOrder();
  let answer = (_isTaken: boolean): void => {};
  vi.spyOn(order.keypad.config.fieldList[0]!, 'confirm').mockImplementationOnce(
    () => new Promise<boolean>((resolve) => (answer = resolve)),
  );
  await t.tap('item', 'Still water 200 ml');
  await tap('1 down cancel');
  await t.tap('item', 'Orange juice 1 L');
  answer(true);
  await t.wait();
  expect(order.keypad.itemRecord?.ItemNameLan1).toBe('Orange juice 1 L');
  await tap('2 ok');
  expect(lines.filter(({ InvoiceItemQty }) => InvoiceItemQty > 0)).toEqual([
    expect.objectContaining({ ItemNameLan1: 'Orange juice 1 L' }),
  ]);
});

describe('keypads that edit the record in place', () => {
  /** The bonus of the first lines, of which more than 9 are refused. */
  async function openEntry(code: KeypadCode, settings = {}) {
    const { order, lines, ...rest } = await openOrder(settings);
    const confirm = vi.fn((line: TestLine) => (line.InvoiceBonusQty ?? 0) <= 9);
    const field = { fieldName: 'InvoiceBonusQty', fieldType: 'int', title: 'Bonus', confirm } as const;
    const { itemStore } = order;
    itemStore.load(lines.slice(0, 2));
    const keypad = new UnitQuantity<TestLine>(order, { itemStore, fieldList: [field] }, code);
    const [first, second] = lines as [TestLine, TestLine];
    first.InvoiceBonusQty = 5;
    await rest.t.run(() => keypad.show(first));
    return { ...rest, keypad, first, second, confirm };
  }

  test('the opener checks the changed record; a refused number leaves it as it was', async () => {
    const { t, keypad, first, second, tap } = await openEntry('tolka-numberentry');
    await tap('2 ok');
    expect([first.InvoiceBonusQty, keypad.pad.texts]).toEqual([5, ['52']]);
    await tap('clear delete 7 up');
    expect([first.InvoiceBonusQty, keypad.itemRecord]).toEqual([7, second]);
    await tap('3');
    await t.tap('backButton');
    expect([second.InvoiceBonusQty, keypad.target]).toEqual([3, undefined]);
  });

  test('a keypad for a number alone tells of every change', async () => {
    const { tap, confirm } = await openEntry('tolka-numpad');
    await tap('plus delete minus 0 8 ok');
    expect(confirm.mock.calls.map((call) => call.at(-1))).toEqual([6, 0, 8]);
  });

  test.each([
    [1, 24],
    [0, 0],
  ])('scanning the same box again counts it or not (%i)', async (BarcodeCounting, quantity) => {
    const { order, lines } = await openOrder({ BarcodeCounting });
    const { keypad } = order;
    for (const _ of [1, 2, 3]) await keypad.showItemRecord(lines[0]!, 2);
    expect([padValue(keypad.pad), keypad.focusItemUnitID]).toEqual([quantity, lines[0]!.ItemUnitID2]);
  });
});

test('a handler for another kind of value does not compile', () => {
  const field = { fieldName: 'InvoiceItemQty', title: 'Sold' } as const;
  const fields: KeypadField<TestLine>[] = [
    { ...field, fieldType: 'unitQty', confirm: (line, quantity) => quantity <= line.VanQty },
    // @ts-expect-error: a quantity is a number
    { ...field, fieldType: 'unitQty', confirm: (_line: TestLine, text: string) => text !== '' },
    // @ts-expect-error: the line has no such quantity
    { ...field, fieldName: 'ItemNumber', fieldType: 'unitQty', confirm: () => true },
  ];
  expect(fields).toHaveLength(3);
});

test('the whole keypad on a keyboard; a scanner types nothing into it', async () => {
  const { t, lines, sold } = await openOrder();
  await t.tap('item', 'Still water 200 ml');
  await t.keys('1+2.7');
  await t.keys(`${lines[1]!.ItemUnitBarcode2}\n`, 5);
  expect(sold()).toEqual([43, 12, 0]);
  await t.keys('3\n');
  expect(sold()).toEqual([43, 36, 0]);
});
