/** What goods come back from is found by its items too: one of those that he chooses has to be on it. */
import { html, nothing, type TemplateResult } from 'lit';
import texts from '../../earlier-invoices/texts.ts';
import { ITEMS, type ItemRow } from '../../model/queries.ts';
import type { InvoiceController } from '../InvoiceController.ts';

const BARCODES = ['ItemUnitBarcode1', 'ItemUnitBarcode2', 'ItemUnitBarcode3', 'ItemUnitBarcode4'] as const;

/** Nothing when he leaves it as it is. */
export async function chooseItems(
  screen: InvoiceController,
  chosen: readonly number[],
): Promise<readonly number[] | undefined> {
  const { data, tolka, voucher } = screen;
  const items = await data.transaction((tx) => tx.getData(ITEMS.ViewInReturn, voucher.terms.CustomerID));
  const answer = await tolka.showSearchableMenuList({
    rows: items,
    valueField: 'ItemID',
    displayField: 'ItemName',
    title: screen.text(texts.items),
    value: chosen,
    isMultiSelection: true,
    more: (row) => (row as ItemRow).ItemNumber,
    barcodes: (row) => BARCODES.map((column) => (row as ItemRow)[column]),
  });
  return answer as unknown as readonly number[] | undefined;
}

export const itemsChip = (screen: InvoiceController, { length }: readonly number[]): TemplateResult =>
  html`<button class="chip" key="itemsFilter" aria-pressed=${length > 0}>
    ${screen.text(texts.items)}${length > 0 ? html` <b>${length}</b>` : nothing}
  </button>`;
