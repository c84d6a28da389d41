/**
 * What the van lacks when the day is closed: of each item that it holds too little of, as much as brings it back to a fixed level. The salesman
 * thinks it through for tomorrow; nothing is stored or sent.
 */
import { html, type TemplateResult } from 'lit';
import { fold } from '../../base/fold.ts';
import { texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import { byName, byNumber, ItemList, type ItemOrder, listKeys } from '../../documents/ItemList.ts';
import { MoreKeys } from '../../documents/MoreKeys.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';

const names = texts({
  title: ['For tomorrow', 'للغد', 'Pour demain'],
  wanted: ['Wanted', 'المطلوب', 'Demandé'],
  held: ['has {0}', 'لديك {0}', 'il y a {0}'],
  note: ['Note', 'ملاحظة', 'Note'],
  nothing: ['The van has enough', 'الشاحنة فيها ما يكفي', "Le véhicule a ce qu'il faut"],
  nothingHint: [
    'It holds {0} pieces or more of each of its items.',
    'فيها {0} قطعة أو أكثر من كل صنف.',
    'Il contient au moins {0} pièces de chaque article.',
  ],
  done: ['Done', 'تم', 'Terminé'],
});

/** In smallest units. */
const LEVEL = 100;

interface ReplenishedItem extends Item {
  /** What the van holds of it for sale. */
  InvoiceExistQty: number;
  /** How much more it should hold. */
  ItemQty: number;
}

type Quantities = readonly (readonly [ItemID: number, ItemQty: number])[];

/** Also of what is sold out. Goods that nobody may sell do not count. */
const LACKING = sql<ReplenishedItem, [level: number]>`
  SELECT i.*, v.InvoiceExistQty, ?1 - v.InvoiceExistQty AS ItemQty
  FROM (
    SELECT q.ItemID, min(q.Id) AS place, sum(iif(s.CanBeSold = 1, q.OwnerItemQty, 0)) AS InvoiceExistQty
    FROM bfrdOwnerItemQty q LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = q.ItemStatusID GROUP BY q.ItemID
  ) v JOIN bfrdItem i ON i.ItemID = v.ItemID
  WHERE v.InvoiceExistQty < ?1 ORDER BY v.place`;

const orders: readonly ItemOrder<ReplenishedItem>[] = [
  { OrderID: 0, ...byNumber },
  { OrderID: 1, ...byName },
  { OrderID: 2, name: names.wanted, compare: () => (a, b) => a.ItemQty - b.ItemQty },
];

class ReplenishmentController extends ScreenController {
  rows: readonly ReplenishedItem[] = [];
  typed = '';
  vouNotes: string | null = null;

  readonly items = new ItemList<ReplenishedItem, ReplenishmentController>(this, {
    all: () => this.rows,
    isEntered: () => true,
    keypad: {
      fieldList: [
        {
          fieldName: 'ItemQty',
          fieldType: 'unitQty',
          title: names.wanted,
          focusUnitFieldName: 'DefaultLoadUnitID',
          confirm: this.confirmItemQty,
        },
      ],
    },
    orders: () => orders,
    filters: () => [(item) => fold(this.lan(item, 'ItemName')).includes(fold(this.typed))],
    row: (item) => ({
      quantity: this.utils.unitCounts(item, item.ItemQty) || '0',
      stock: this.text(names.held, this.utils.unitText(item, item.InvoiceExistQty) || '0'),
    }),
    step: (item, way) => this.confirmItemQty(item, item.ItemQty + way),
    figure: () => ['', ''],
    next: () => this.core.removePanel(this),
  });
  readonly more = new MoreKeys<ReplenishmentController>(this, () => [
    listKeys<ReplenishmentController>(({ items }) => items).orderBy,
    { key: 'Notes', icon: 'edit', text: names.note, tap: () => this.askNote() },
  ]);

  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ quantities: this.#changed, vouNotes: this.vouNotes }),
  });

  initPanel(): Promise<void> {
    const { quantities = [], vouNotes = null } = this.unsaved.takeUp() ?? {};
    this.vouNotes = vouNotes;
    return this.#read(quantities);
  }

  /** What he has changed stays. */
  async onPanelChange(): Promise<void> {
    this.items.keypad.close();
    await this.#read(this.#changed);
  }

  get #changed(): Quantities {
    return this.rows
      .filter(({ InvoiceExistQty, ItemQty }) => ItemQty !== LEVEL - InvoiceExistQty)
      .map(({ ItemID, ItemQty }) => [ItemID, ItemQty]);
  }
  async #read(changed: Quantities): Promise<void> {
    const entered = new Map(changed);
    const rows = await this.data.transaction((tx) => tx.getData(LACKING, LEVEL));
    this.rows = rows.map((item) => ({ ...item, ItemQty: entered.get(item.ItemID) ?? item.ItemQty }));
    await this.items.load();
  }

  /** Less than nothing is nothing to say. */
  confirmItemQty(item: ReplenishedItem, value: number): Answer {
    if (value < 0) return false;
    item.ItemQty = value;
    this.unsaved.keep();
    return true;
  }

  async askNote(): Promise<void> {
    const answer = await this.tolka.showMoreInfo({ labelTitle: 'noteMessage', PaymentNote: this.vouNotes });
    if (!answer) return;
    this.vouNotes = answer.PaymentNote ?? null;
    this.unsaved.keep();
  }

  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.items.filter();
  }

  async onReplenishmentBottomLabel(tap: KeyTap): Promise<void> {
    if (tap.key === 'Confirm') this.items.config.next();
    else await this.more.tap(tap);
  }
}

declare global {
  interface Screens {
    'store-replenishment': ReplenishmentController;
  }
}

function view(screen: ReplenishmentController): TemplateResult {
  const { items, more, rows } = screen;
  return html`<div class="body">${
    rows.length > 0
      ? items.rows()
      : blank('box', screen.text(names.nothing), screen.text(names.nothingHint, LEVEL))
  }</div>
  <footer class="foot" ${label({ tap: screen.onReplenishmentBottomLabel })}>
    ${more.tiles()}
    <div class="acts">${more.moreKey()}<button class="btn main" key="Confirm">${screen.text(names.done)}</button></div>
  </footer>`;
}

export default screen({
  type: 'replenishment',
  controller: ReplenishmentController,
  view,
  titlebar: { title: names.title, option2: 'titlebarSearch' },
  enableRuntime: true,
});
