/** What was found of each item in a shop, all its shelves together: before they were filled, after, and what was missing. */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { Item } from '../../data/tables/items.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, cells, searchEntry } from '../../kit/parts.ts';
import { marked, searchBy } from '../../kit/search.ts';
import { onShelf } from '../tracking/shop.ts';

const words = texts({
  outletquantity: ['Found on the shelves', 'الموجود على الرفوف', 'Trouvé en rayon'],
  customer: ['Customer', 'العميل', 'Client'],
  search: ['Item', 'الصنف', 'Article'],
  before: ['Before', 'قبل', 'Avant'],
  after: ['After', 'بعد', 'Après'],
  missing: ['Missing', 'الناقص', 'Manquant'],
  none: ['Nothing was counted here yet', 'لم يُعد شيء هنا بعد', "Rien n'a encore été compté ici"],
});

type Names = Pick<Customer, 'CustomerID' | `CustomerDescLan${1 | 2 | 3 | 4}`>;
const CUSTOMERS = sql<Names>`
  SELECT CustomerID, CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4 FROM bfrdCustomer ORDER BY Id`;

interface ItemTotal extends Item {
  ItemQtyBeforeFilling: number | null;
  ItemQtyAfterFilling: number | null;
  ItemQtyShortage: number | null;
}
/** Of the last visit in which something was counted: what stood there before would be added to what stands there now. */
const TOTALS = sql<ItemTotal, [customerId: number]>`
  SELECT i.*, SUM(t.ItemQtyBeforeFilling) AS ItemQtyBeforeFilling, SUM(t.ItemQtyAfterFilling) AS ItemQtyAfterFilling,
    SUM(t.ItemQtyShortage) AS ItemQtyShortage
  FROM bfruLocationTrackFillingDetail t JOIN bfrdItem i ON i.ItemID = t.ItemID
  WHERE t.LocationTrackNumber = (
    SELECT LocationTrackNumber FROM bfruLocationTrackFillingDetail WHERE CustomerID = ? ORDER BY Id DESC LIMIT 1)
  GROUP BY i.ItemID ORDER BY i.ItemNumber`;

export class OutletQuantityController extends ScreenController {
  customers: readonly Names[] = [];
  selected: Names | undefined;
  totals: readonly ItemTotal[] = [];
  searchtext = '';

  async initPanel(): Promise<void> {
    const visited = this.#visited;
    this.customers = await this.data.transaction((tx) => tx.getData(CUSTOMERS));
    await this.#choose(
      visited ? this.customers.find((one) => one.CustomerID === visited) : this.customers[0],
    );
  }
  get #visited(): number {
    return this.core.getIntSetting('VisitCustomerID', 0);
  }

  async #choose(customer: Names | undefined): Promise<void> {
    this.selected = customer;
    const totals = customer
      ? await this.data.transaction((tx) => tx.getData(TOTALS, customer.CustomerID))
      : [];
    this.totals = totals.map((total) => ({ ...total, ...onShelf(total) }));
  }

  /** In a visit it is about this customer. */
  get mayChoose(): boolean {
    return this.#visited === 0 && this.customers.length > 0;
  }
  async onCustomerLabelTap({ element: anchor }: KeyTap): Promise<void> {
    if (!this.mayChoose) return;
    const chosen = await this.tolka.showSearchableMenuList({
      anchor,
      rows: [...this.customers],
      value: this.selected?.CustomerID,
      title: this.text(words.customer),
      valueField: 'CustomerID',
      displayField: 'CustomerDesc',
    });
    if (chosen) await this.#choose(chosen);
  }

  readonly #search = searchBy<ItemTotal>((item) => [this.lan(item, 'ItemName'), item.ItemNumber]);
  get items(): readonly ItemTotal[] {
    return this.searchtext ? this.#search(this.searchtext)(this.totals) : this.totals;
  }
  onItemsSearchChange({ value }: LabelChange): void {
    this.searchtext = value;
  }
}

function outletQuantityView(outlet: OutletQuantityController): TemplateResult {
  const { mayChoose, selected, utils } = outlet;
  const cell = (name: keyof typeof words, item: ItemTotal, value: number | null) =>
    [outlet.text(words[name]), value === null ? '–' : (utils.unitCounts(item, value) ?? num(0))] as const;
  return html`
    <div class="body">
      ${
        mayChoose
          ? html`<div class="fields" ${label({ tap: outlet.onCustomerLabelTap })}>
              <div class="field">
                <span id="outlet">${outlet.text(words.customer)}</span>
                <button class="entry" key="customerLabel" aria-labelledby="outlet outletName" aria-haspopup="dialog">
                  <span id="outletName">${selected ? outlet.lan(selected, 'CustomerDesc') : ''}</span>
                </button>
              </div>
            </div>`
          : ''
      }
      ${list({
        rows: outlet.items,
        key: ({ ItemID }) => ItemID,
        row: (item) => html`<div class="row">
          <span class="name">${marked(outlet.lan(item, 'ItemName'), outlet.searchtext)}</span>
          ${cells([
            cell('before', item, item.ItemQtyBeforeFilling),
            cell('after', item, item.ItemQtyAfterFilling),
            cell('missing', item, item.ItemQtyShortage),
          ])}
        </div>`,
        blank: blank('shelf', outlet.text(words.none)),
      })}
    </div>
    <footer class="foot" ${label({ input: outlet.onItemsSearchChange })}>
      ${searchEntry('itemSearch', outlet.text(words.search), outlet.searchtext)}
    </footer>`;
}

declare global {
  interface Screens {
    'merch-outletquantity': OutletQuantityController;
  }
}

export default screen({
  type: 'outletquantity',
  controller: OutletQuantityController,
  view: outletQuantityView,
  titlebar: { title: words.outletquantity, isForVisit: true },
});
