/** The rarer keys of a stock document: those that enter or clear many items at once, and what else is said of it. */
import { messages } from '../../base/translations.ts';
import type { GoodsPlace } from '../../documents/Goods.ts';
import { listKeys } from '../../documents/ItemList.ts';
import { isInWholePacks, isNotTooMuch } from '../../documents/itemChecks.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { isToldOneByOne } from '../../documents/places.ts';
import { type Asker, agree } from '../../ui/asking/agree.ts';
import { printDraft } from './drafts.ts';
import type { StockDocumentController as Screen } from './StockDocumentController.ts';
import type { StockLine } from './stockKinds.ts';
import { missingQty } from './suggestions.ts';
import texts from './texts.ts';

type Action = ScreenAction<Screen>;

const isFor =
  (...codes: string[]) =>
  ({ kind }: Screen): boolean =>
    codes.includes(kind.code);

/** All that lies at a place. Of goods by weight the pieces as well. */
function takeAll(goods: Screen['goods'], line: StockLine, place: GoodsPlace, leastPieces = 0): void {
  const pieces = line.IsCWItem && { ItemCWQty: place.ExistCWQty || leastPieces };
  goods.enterAt(line, place, { ItemQty: place.ExistQty, ...pieces });
}

/** Everything that is listed leaves the van, but for what may not: loose pieces of whole packs, and more than a line holds. */
async function unloadAll(screen: Screen): Promise<void> {
  const { app, core, goods, ItemFilterID, items } = screen;
  if ((await core.showConfirmMessage('UnloadAllVan')) !== true) return;
  const goes = (line: StockLine, value: number) =>
    !isInWholePacks('Unload')({ app, line, value }) && !isNotTooMuch({ app, value });
  let left = 0;
  goods.together(() => {
    for (const line of items.meant) {
      const places = ItemFilterID === undefined ? line.places : [screen.placeOf(line)!];
      const going = places.filter(({ ExistQty }) => isToldOneByOne(line) || goes(line, ExistQty));
      for (const place of going) takeAll(goods, line, place);
      if (going.length < places.length) left++;
    }
  });
  if (left > 0) await core.showMessage('NotAllUnloaded', [left]);
}

/** Everything on the van is to be taken back, or all in the state that the list is about. What is blocked goes as well, and is told. */
async function requestAll(screen: Screen): Promise<void> {
  const { core, goods, ItemFilterID } = screen;
  const isAll = ItemFilterID === undefined;
  const taken = goods.lines.filter((line) => isAll || screen.placeOf(line));
  goods.together(() => {
    for (const line of taken) {
      if (isAll) for (const place of line.places) takeAll(goods, line, place);
      else takeAll(goods, line, screen.placeOf(line)!, 1);
    }
  });
  const blocked = taken.findLast(({ ItemPriceUnit1 }) => ItemPriceUnit1 < 0);
  if (blocked) await core.showMessage('ItemIsBlock', [blocked.ItemNumber, core.lan(blocked, 'ItemName')]);
}

/** Begins again: nothing goes back, or nothing in the state that the list is about; a request for goods is as it was at first. */
async function reset(screen: Screen): Promise<void> {
  const { core, goods, items, kind } = screen;
  if (!kind.isByState) {
    if ((await core.showConfirmMessage('ConfirmReset')) !== true) return;
    await screen.begin();
  } else if (screen.ItemFilterID === undefined) goods.clear();
  else {
    goods.together(() => {
      for (const line of goods.entered) {
        const place = screen.placeOf(line);
        if (place) goods.enterAt(line, place, { ItemQty: 0, ItemCWQty: 0 });
      }
    });
  }
  await items.startAgain();
}

/**
 * Asks for what the van lacks of its minimum. What was entered already is not made less. A supervisor is asked for one quantity after another;
 * what she does not allow, and what is too much for a line, stays as it was.
 */
async function fill(screen: Screen): Promise<void> {
  const { app, asker, core, goods, kind, vou } = screen;
  if ((await core.showConfirmMessage('ConfirmFill')) !== true) return;
  const lacking = goods.lines
    .filter(({ IsCWItem, MinOrderQty, MinQty }) => !IsCWItem && (MinQty > 0 || MinOrderQty > 0))
    .map((line) => ({ app, line, value: missingQty(app, line), vou }))
    .filter(({ line, value }) => value > line.ItemQty);
  const onlyApprovals: Asker<object> = {
    settle: async (objection, facts) =>
      objection.approval !== undefined && (await asker.settle(objection, facts)),
  };
  const agreed: typeof lacking = [];
  for (const entry of lacking) if (await agree(kind.itemChecks, entry, onlyApprovals)) agreed.push(entry);
  goods.together(() => {
    for (const { line, value } of agreed) goods.enter(line, { ItemQty: value });
  });
  core.tell('FilledItems', [agreed.length]);
}

/** On a desktop he may tick what he wants first, and types the quantities then, one after another. */
async function chooseItems({ core, goods, items, picked, tolka }: Screen): Promise<void> {
  const chosen = await tolka.showSearchableMenuList({
    rows: goods.lines,
    value: goods.lines.filter(picked.has).map(({ ItemID }) => ItemID),
    valueField: 'ItemID',
    displayField: 'ItemName',
    isMultiSelection: true,
    title: core.getText(texts.chooseItems),
    more: ({ ItemNumber }) => ItemNumber,
  });
  if (!chosen) return;
  picked.ids = new Set(chosen);
  if (items.showsOnly(picked.has) !== chosen.length > 0) items.showOnly(picked.has);
  else items.filter();
}

const options: Action = {
  key: 'Option',
  icon: 'edit',
  text: texts.options,
  isOffered: ({ kind }) => kind.moves === true,
  tap: (screen) => screen.askOptions(),
};

const keys = listKeys<Screen>(({ items }) => items);

export const itemActions: readonly Action[] = [
  keys.entered,
  keys.categories,
  keys.orderBy,
  {
    key: 'UnloadAll',
    icon: 'up',
    text: texts.unloadAll,
    isOffered: isFor('UNLOADORDER', 'UNLOADREQUEST'),
    tap: unloadAll,
  },
  {
    key: 'UnloadAll',
    icon: 'up',
    text: texts.unloadAll,
    isOffered: isFor('STOCKUNLOADRQST'),
    tap: requestAll,
  },
  {
    key: 'Items',
    icon: 'list',
    text: texts.chooseItems,
    isOn: ({ items, picked }) => items.showsOnly(picked.has),
    isOffered: ({ asksForGoods, core }) => asksForGoods && core.deviceType === 'Desktop',
    tap: chooseItems,
  },
  {
    key: 'Fill',
    icon: 'down',
    text: texts.fill,
    isOffered: isFor('STOCKREQUEST'),
    tap: fill,
  },
  {
    key: 'RefreshWHQty',
    icon: 'warehouse',
    text: texts.refreshWarehouse,
    isOffered: ({ warehouse }) => warehouse.isShown,
    tap: async (screen) => {
      if (!(await screen.warehouse.ask())) await screen.core.showMessage('ServerNotAvailable');
    },
  },
  {
    key: 'Reset',
    icon: 'undo',
    text: texts.reset,
    isOffered: ({ isRequest }) => isRequest,
    tap: reset,
  },
  options,
];

const draft: Omit<Action, 'key'> = { icon: 'print', text: texts.draft, tap: printDraft };

export const summaryActions: readonly Action[] = [
  { ...draft, key: 'Print', isOffered: ({ kind }) => kind.code !== 'UNLOADREQUEST' },
  { ...draft, key: 'PrintUnloadRequest', isOffered: isFor('UNLOADREQUEST') },
  keys.orderBy,
  options,
];

messages({
  ConfirmFill: [
    'Fill the van up to its minimum?',
    'تعبئة الشاحنة حتى الحد الأدنى؟',
    "Compléter jusqu'au minimum ?",
  ],
  'ConfirmFill.more': [
    'Of each item, what the van lacks is asked for.',
    'يُطلب من كل صنف ما ينقص الشاحنة.',
    'De chaque article, ce qui manque au véhicule est demandé.',
  ],
  'ConfirmFill.yes': ['Fill', 'تعبئة', 'Compléter'],
  'ConfirmFill.no': ['Back', 'رجوع', 'Revenir'],
  FilledItems: [
    '{0|1 item|# items} filled up',
    'تمت تعبئة {0|صنف واحد|صنفين|# أصناف|# صنفًا|# صنف}',
    '{0|# article complété|# articles complétés}',
  ],
});
