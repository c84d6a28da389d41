/** The order as it will be saved, with the day and the place of its delivery. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { showsAddress } from '../model/customerContext.ts';
import VoucherSummaryPage from '../voucher/pages/SummaryPage.ts';
import texts from './texts.ts';

/**
 * Nothing is kept on the page itself: each choice goes into the voucher's header through
 * voucher.change, and the view reads it back from there.
 */
export class OrderSummaryPage extends VoucherSummaryPage {
  /**
   * The keys are those that the view puts on its buttons; taps with another key do nothing.
   */
  onOrderDetailsTap = async ({ key, element }: KeyTap): Promise<void> => {
    if (key === 'OrderDeliveryDate') await this.#chooseDate();
    if (key === 'ShippingAddressID') await this.#chooseAddress(element);
  };

  onOrderDetailsChange = ({ key, value }: LabelChange): void => {
    // The input is called OrderNote, but the header keeps it as Notes. Spaces alone count as no
    // note and are stored as null.
    if (key === 'OrderNote') this.screen.voucher.change({ Notes: value.trim() || null });
  };

  async #chooseDate(): Promise<void> {
    const { core, tolka, voucher } = this.screen;
    const { OrderDeliveryDate } = voucher.header;
    // Starts at the day already chosen, or at today where there is none that can be read. Days
    // before today cannot be picked.
    const dateValue = toTolkaDate(OrderDeliveryDate ?? '') ?? core.getDate();
    const date = await tolka.showDatePicker({ dateValue, min: core.getDate() });
    // Closing the picker without a day leaves the header as it was.
    if (date) voucher.change({ OrderDeliveryDate: toTolkaString(date) });
  }

  async #chooseAddress(anchor: Element | undefined): Promise<void> {
    const { context, core, voucher } = this.screen;
    const chosen = await core.showMenuList({
      anchor,
      rows: context.addresses,
      value: voucher.header.ShippingAddressID,
      valueField: 'ShippingAddressID',
      displayField: 'ShippingAddressDesc',
      title: this.text(texts.deliverTo),
    });
    // Without a choice the former address stays.
    if (chosen) voucher.change({ ShippingAddressID: chosen.ShippingAddressID });
  }

  protected override detailsView(): TemplateResult {
    const { app, context, voucher } = this.screen;
    const { Notes, OrderDeliveryDate, ShippingAddressID } = voucher.header;
    // Stays undefined while no address is chosen, or where the chosen one is not among the
    // customer's addresses; the button then asks to choose one.
    const address = context.addresses.find((one) => one.ShippingAddressID === ShippingAddressID);
    // The key on the button is what onOrderDetailsTap receives. The button is labelled by both the
    // name and its own value, so that a screen reader says which field the value belongs to.
    const choice = (key: string, name: string, value: unknown) => html`<div class="field short">
      <span id=${key}>${name}</span>
      <div class="entry"><button key=${key} id=${`${key}Value`} aria-labelledby=${`${key} ${key}Value`}>${value}</button></div>
    </div>`;
    return html`<div class="pack" ${label({ tap: this.onOrderDetailsTap, change: this.onOrderDetailsChange })}>
      <div class="fields">
        ${choice('OrderDeliveryDate', this.text(texts.deliveryDate), toDMYString(OrderDeliveryDate))}
        ${
          showsAddress(app, voucher.kind, context.addresses)
            ? choice(
                'ShippingAddressID',
                this.text(texts.deliverTo),
                address ? this.screen.lan(address, 'ShippingAddressDesc') : this.text(texts.chooseAddress),
              )
            : nothing
        }
        <label class="field">${this.text(texts.note)}
          <span class="entry"><input key="OrderNote" .value=${Notes ?? ''} maxlength="200" /></span>
        </label>
      </div>
    </div>`;
  }
}
