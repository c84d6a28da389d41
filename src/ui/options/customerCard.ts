/** What a salesman should know of a customer's credit before he sells to him. */
import { html, nothing, type TemplateResult } from 'lit';
import type { InLanguages } from '../../base/names.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { num } from '../../kit/number.ts';
import { fact } from '../../kit/parts.ts';
import texts from './texts.ts';

/** A part of the total is let off when it is paid between these days. */
interface TermDiscount {
  PaymentTermFromDay: number;
  PaymentTermToDay: number;
  PaymentTermDiscount: number;
}

export interface CustomerCard
  extends InLanguages<'CustomerDesc'>,
    InLanguages<'ClassDesc'>,
    InLanguages<'PaymentMethod'>,
    InLanguages<'PaymentTerm'> {
  AccountBalanceVal: number;
  CreditLimitVal: number;
  /** What is left of the limit, and what has been used of it. */
  CurrentLimitVal: number;
  OutstandingCredit: number;
  CustomerCheckLimit: number;
  CurrentCheckLimit: number;
  OutstandingCheck: number;
  /** For how many days ahead a cheque may be dated. */
  CustomerCheckPeriod: number;
  CurrentDueVal: number;
  DueDaysVal: number;
  EngagementLimit?: number;
  ValueAtRisk: number;
  EngagementLimitFacility?: number;
  PaymentTermDiscRecord: readonly TermDiscount[];
}

/** The figures, in the order of the questions: may I sell to him, may he pay by cheque, what does he owe. */
const FIGURES: readonly [keyof CustomerCard, keyof typeof texts, 'money' | 'days'][] = [
  ['CreditLimitVal', 'creditLimit', 'money'],
  ['OutstandingCredit', 'creditUsed', 'money'],
  ['CustomerCheckLimit', 'chequeLimit', 'money'],
  ['OutstandingCheck', 'chequesUsed', 'money'],
  ['CurrentCheckLimit', 'chequesLeft', 'money'],
  ['CustomerCheckPeriod', 'chequePeriod', 'days'],
  ['AccountBalanceVal', 'balance', 'money'],
  ['CurrentDueVal', 'due', 'money'],
  ['DueDaysVal', 'dueDays', 'days'],
  ['EngagementLimit', 'engagementLimit', 'money'],
  ['ValueAtRisk', 'atRisk', 'money'],
  ['EngagementLimitFacility', 'engagementLeft', 'money'],
];

export function customerCard(dialog: ScreenController, card: Partial<CustomerCard>): TemplateResult {
  const { utils } = dialog;
  const kind = ['ClassDesc', 'PaymentMethod', 'PaymentTerm'].map((field) => dialog.lan(card, field));
  return html`<div class="fields">
    <h2>${dialog.lan(card, 'CustomerDesc')}</h2>
    <p class="quiet">${kind.filter(Boolean).join(' · ')}</p>
    <div class="figure"><span>${dialog.text(texts.creditLeft)}</span>${utils.money(card.CurrentLimitVal ?? 0)}</div>
    <dl class="facts">${FIGURES.map(([field, label, unit]) => {
      const value = card[field];
      if (typeof value !== 'number') return nothing;
      const shown = unit === 'money' ? utils.money(value) : num(value, dialog.text('dayUnit', value));
      return fact(dialog.text(texts[label]), shown);
    })}${card.PaymentTermDiscRecord?.map(
      (term) => html`<div>
        <dt>${dialog.text(texts.discountWithin, term.PaymentTermToDay)}</dt>
        <dd>${num(utils.percentText(term.PaymentTermDiscount))}</dd>
      </div>`,
    )}</dl>
  </div>`;
}
