/** Draws the card of a customer: what he owes, what was last done, and how to reach him. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { code } from '../../kit/number.ts';
import { fact } from '../../kit/parts.ts';
import type { CustomerInfoController } from './CustomerInfoController.ts';
import type { LastDocument } from './lastDocuments.ts';
import texts from './texts.ts';

type Screen = CustomerInfoController;
/**
 * Ties every label to an existing text, so a misspelt name fails when types are checked.
 */
type Name = keyof typeof texts;

export function customerInfoView(screen: Screen): TemplateResult {
  return html`<div class="body blocks">
    ${screen.hasAccount ? account(screen) : nothing}
    ${lastTime(screen)}
    ${contact(screen)}
  </div>`;
}

/** Names and values, without those that have none. */
function facts(screen: Screen, lines: readonly (readonly [Name, unknown])[]): TemplateResult {
  // A missing value has to arrive here unformatted, since a formatted one could no longer be told
  // from a real one and left out.
  return html`<dl class="facts">${lines.map(([name, value]) => fact(screen.text(texts[name]), value))}</dl>`;
}

/**
 * Called only where `hasAccount` is true. The balance goes straight to `utils.money`, so a balance
 * of 0 is written out too.
 */
function account(screen: Screen): TemplateResult {
  const { creditLeft, CustomerInProcessBalance, customerData: customer, utils } = screen;
  const { CustomerBalance = 0, CustomerCreditLimit, OutstandingOrdersValue } = customer;
  // Lets `null`, `undefined` and 0 through unformatted. `creditLeft` is compared with `undefined`
  // instead, so credit that is used up, such as a limit of 500 less 500 owed, is still formatted
  // as an amount.
  const money = (value: number | null | undefined) => value && utils.money(value);
  return html`<section class="pack">
    <div class="figure hero"><span>${screen.text(texts.balance)}</span>${utils.money(CustomerBalance)}</div>
    ${facts(screen, [
      ['inProcess', money(CustomerInProcessBalance)],
      ['openOrders', money(OutstandingOrdersValue)],
      ['creditLimit', money(CustomerCreditLimit)],
      ['creditLeft', creditLeft !== undefined && utils.money(creditLeft)],
      ['payment', screen.lan(customer, 'PaymentMethod')],
      ['term', screen.lan(customer, 'PaymentTermDesc')],
    ])}
  </section>`;
}

function lastTime(screen: Screen): TemplateResult | typeof nothing {
  const { documents, LastVisit, utils } = screen;
  // Draws visits and documents alike. Only a visit is dated through `toLocalizationString`, and an
  // amount is left out when it is `undefined`, but not when it is 0.
  const row = ({ kind, number, date, value, by }: LastDocument) =>
    html`<div class="row" role="listitem">
      <span class="name">${screen.text(texts[kind])}</span>
      <span class="end">${value === undefined ? nothing : utils.money(value)}</span>
      <span class="meta">
        <span>${kind === 'visit' ? utils.toLocalizationString(date) : toDMYString(date)}${by ? html` · ${by}` : nothing}</span>${code(number)}
      </span>
    </div>`;
  if (!LastVisit && documents.length === 0) {
    // Of what a colleague has done with his own customer the device knows nothing.
    return screen.config.customer
      ? nothing
      : html`<p class="pack quiet">${screen.text(texts.nothingYet)}</p>`;
  }
  // The visit has no kind of its own, so it is given one here to pass through the same `row`; it
  // comes before the documents.
  return html`<section>
    <h2 class="head">${screen.text(texts.last)}</h2>
    <div role="list">
      ${LastVisit ? row({ kind: 'visit', number: '', ...LastVisit }) : nothing}
      ${documents.map(row)}
    </div>
  </section>`;
}

function contact(screen: Screen): TemplateResult {
  const { customerData: customer } = screen;
  const { CustomerContactPerson1, CustomerMobile1, CustomerTel1 } = customer;
  // The mobile number comes first, and a number that is missing gives no row.
  const phones = [CustomerMobile1, CustomerTel1].filter((phone) => phone !== null && phone !== undefined);
  // The link drops all white space from the number while the row shows it as it was written: `12
  // 34 56` is dialled as `123456`. E-mail and VAT number reach `code` only when they have a value.
  return html`<section>
    <h2 class="head">${screen.text(texts.contact)}</h2>
    ${phones.map(
      (phone) => html`<a class="row" href=${`tel:${phone.replace(/\s/g, '')}`}>
        ${icon('phone', 'lead')}<span class="name">${code(phone)}</span>
        <span class="meta">${CustomerContactPerson1}</span>
      </a>`,
    )}
    <div class="pack">${facts(screen, [
      ['email', customer.CustomerEmail && code(customer.CustomerEmail)],
      ['area', screen.lan(customer, 'GeoDesc')],
      ['address', customer.CustomerAddress],
      ['vatNumber', customer.CustomerVatNumber && code(customer.CustomerVatNumber)],
    ])}</div>
  </section>`;
}
