/**
 * Two salesmen stand together, and one hands money to the other: cash, cheques, whatever he has collected. Both open this screen and find each
 * other; one chooses what he gives, the other counts it and accepts. `Handshake` sees to it that the money ends up with exactly one of them.
 */
import { fold } from '../../base/fold.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { DocumentSave } from '../../core/product/saveDocument.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { CashOffer } from '../../data/tables/cashTransfers.ts';
import type { ExchangePartner } from '../../data/tables/itemExchanges.ts';
import { type CompanyMailbox, companyMailbox, namesOf } from '../../documents/handshake/companyMailbox.ts';
import { Handshake } from '../../documents/handshake/Handshake.ts';
import { Talk } from '../../documents/handshake/Talk.ts';
import {
  type ChoosesColleague,
  colleagueOf,
  colleagueSearch,
  talkTitle,
} from '../../documents/handshake/talkParts.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { MoneyCount } from '../money/MoneyCount.ts';
import { openDrawer } from '../money/openDrawer.ts';
import { readStanding, takenLimits } from './limits.ts';
import { moneyLedger, noteOffer, openOffers, unfinishedWith } from './moneyLedger.ts';
import { readTransferFacts, type TransferFacts } from './queries.ts';
import texts from './texts.ts';
import {
  type HandedPayment,
  handedPayment,
  insertTransfer,
  moneyMailbox,
  type Person,
  type Remarks,
  sentPayments,
  TransferStatus,
  totalOf,
} from './transfer.ts';

export class CashTransferController extends ScreenController implements ChoosesColleague {
  readonly asker = new UserAsker(this.app);
  readonly ToOwnersData = new RecordStore<ExchangePartner>();
  /** With whom he exchanges money. */
  partner: ExchangePartner | undefined;
  facts!: TransferFacts;
  transferVou!: NumberedVoucher;
  /** What he holds, and how much of it he gives. */
  readonly count = new MoneyCount(this, 'transfer');
  /** What he notes on his own voucher. */
  remarks: Remarks = { Note: null, RefNo: null };
  readonly more = new MoreKeys<CashTransferController>(this, () => actions);
  /** Narrows the payments that are handed over, by their numbers. */
  search = '';

  readonly talk: Talk<HandedPayment> = new Talk(this, {
    messages: {
      takes: 'ConfirmCashTransfer',
      rejects: 'RejectCashTransfer',
      withdraws: 'ExitCashTransfer',
      given: 'CashTransferSenderInformativeMessage',
      taken: 'CashTransferReceiverInformativeMessage',
      notTaken: 'CashTransferRejectionByRecMsg',
      cancelled: 'CashTransferCanceledBySenMsg',
      gone: 'CashTransferCanceledByRecMsg',
      withdrawn: 'CashTransferWithdrawn',
      rejected: 'CashTransferRejectionMsg',
    },
    name: () => this.firstName,
    total: () => this.totalText,
    event: 'CASHTRANSFER',
    mayTake: () => this.#mayTake(),
    reject: (offer) => this.#ledger.reject(offer),
    titlebar: (isSender) => this.#titlebarOf(isSender),
    forget: () => {
      this.count.keypad.close();
      this.remarks = { Note: null, RefNo: null };
      this.unsaved.keep();
    },
    staysAfterwards: true,
  });
  #mailbox: CompanyMailbox<HandedPayment> | undefined;
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({
      partnerId: this.partner?.ToOwnerID,
      count: this.count.kept,
      remarks: this.remarks,
    }),
  });

  async initPanel(): Promise<unknown> {
    const { app, core, data, tolka } = this;
    const kept = this.unsaved.takeUp();
    const { facts, mayBegin, numbered, open } = await core.busy('Loading', () =>
      data.transaction(async (tx) => ({
        mayBegin: await tolka.hasRight(tx, { makes: ['CASHTRANSFER'] }, this.isBegun),
        numbered: await tolka.getOwnerVou(tx, 'CASHTRANSFER'),
        facts: await readTransferFacts(app, tx),
        open: await openOffers(app, tx),
      })),
    );
    // What is his again can wait until the two meet.
    const first = open.find(({ Standing }) => Standing !== 'released');
    // Whoever has lost the right meanwhile can still end what he has begun: else its money would stay in no hand.
    if (!mayBegin && !first) return this.refuse('NoPrivilegeToAccess');
    if (!numbered.ok) return this.refuse(numbered.message);
    this.transferVou = numbered.vou;
    this.facts = facts;
    this.ToOwnersData.load([...facts.colleagues]);
    this.openPage({ name: 'partners', titlebar: this.definition.titlebar });
    this.count.onChange = this.unsaved.keep;
    if (kept) {
      this.partner = facts.colleagues.find(({ ToOwnerID }) => ToOwnerID === kept.partnerId);
      this.count.restore(kept.count);
      this.remarks = kept.remarks;
    }
    if (first) await this.#goOn(first);
    return true;
  }

  /** He may have collected or handed in some of it since. */
  async onPanelChange(): Promise<void> {
    if (this.page?.name === 'payments') await this.count.read();
  }

  /** The app was closed before the two knew the same. */
  async #goOn({ PartnerID, Standing }: CashOffer): Promise<void> {
    const names = { ToOwnerDescLan2: null, ToOwnerDescLan3: null, ToOwnerDescLan4: null };
    this.partner = colleagueOf(this, PartnerID, { ToOwnerDescLan1: String(PartnerID), ...names });
    const isTaken = Standing === 'taken';
    this.talk.answer = isTaken ? 'taken' : undefined;
    await this.#talk(!isTaken);
  }

  get partnerName(): string {
    return this.partner ? this.lan(this.partner, 'ToOwnerDesc') : '';
  }
  /** As one speaks of him. */
  get firstName(): string {
    return this.partnerName.split(' ')[0]!;
  }

  // The two -----------------------------------------------------------------------------------------------------------

  onToOwnerListTap({ record }: RecordTap<ExchangePartner>): void {
    this.partner = record;
  }

  async onOptionsLabelTap({ key }: KeyTap): Promise<unknown> {
    if (!this.partner) return this.core.showMessage('SelectOwner');
    return key === 'TransferOut' ? this.transferOut() : this.transferIn();
  }

  async transferOut(): Promise<unknown> {
    const { app, count, data, partner } = this;
    // One after the other: what he has handed over already comes first.
    const { own = [] } = await data.transaction((tx) => unfinishedWith(app, tx, partner!.ToOwnerID));
    if (own.some(({ standing }) => standing !== 'released')) return this.#talk(true);
    await count.read();
    if (count.store.allRows.length === 0) return this.core.showMessage('ZeroTransferredPayment');
    return (await this.talk.isConnected()) && this.#talk(true);
  }

  async transferIn(): Promise<unknown> {
    return (await this.talk.isConnected()) && this.#talk(false);
  }

  /** From now on the two phones hear of each other. */
  async #talk(isSender: boolean): Promise<void> {
    const { app, data, facts, partner, talk } = this;
    const { ToOwnerID } = partner!;
    // Each transfer is allowed by itself.
    this.asker.approvals.restore();
    const unfinished = await data.transaction((tx) => unfinishedWith(app, tx, ToOwnerID));
    this.#mailbox = companyMailbox(app, moneyMailbox, {
      own: facts.ownerId,
      partner: ToOwnerID,
      storeID: -1,
      giver: () => (this.talk.isSender ? facts.own : namesOf(partner!)),
    });
    const handshake = new Handshake({ ledger: this.#ledger, mailbox: this.#mailbox }, unfinished);
    if (!handshake.own && !talk.answer) handshake.meet(isSender ? 'giver' : 'taker');
    talk.begin(handshake, isSender, unfinished);
  }

  get #ledger() {
    return moneyLedger(this.app, {
      partner: () => this.#person,
      remarks: () => this.remarks,
      approvals: () => this.asker.approvals,
    });
  }

  /** He tells himself as whom he works, and on which route. */
  get #person(): Person {
    const { HHUserID = 0, RouteID = 0 } = this.#mailbox?.writer ?? {};
    return { OwnerID: this.partner!.ToOwnerID, HHUserID, RouteID };
  }

  #titlebarOf(isSender: boolean): Titlebar {
    return Object.assign(talkTitle(this, isSender), { option2: 'titlebarSearch' });
  }

  /** Both ask the company for news as long as they are here. */
  async refreshIntervalPerSecound(): Promise<void> {
    const { page, talk } = this;
    await talk.turn();
    const { handshake, isSender } = talk;
    if (!handshake || !isSender || handshake.own) return;
    if (handshake.theirs) {
      // The other one has handed something over before: that comes first.
      this.count.keypad.close();
      talk.isSender = false;
      talk.show();
    } else if (handshake.isMet && page?.name === 'talk') {
      this.openPage({ name: 'payments', titlebar: this.#titlebarOf(true) });
    }
  }

  geTitlebarSearchData(text: string): void {
    this.ToOwnersData.clearFilter(true);
    this.ToOwnersData.search(colleagueSearch(text));
    this.count.search(text);
    this.search = text;
  }

  // What he gives -----------------------------------------------------------------------------------------------------

  async onPaymentListLabelTap(tap: KeyTap): Promise<void> {
    if (tap.key === 'Reset') this.count.reset();
    else if (tap.key === 'Send') await this.showSummary();
    else await this.more.tap(tap);
  }

  async showSummary(): Promise<void> {
    const { count, core } = this;
    if (count.entered.length === 0) return core.showMessage('EnterAmount');
    count.keypad.close();
    this.openPage({ name: 'summary', titlebar: this.#titlebarOf(true) });
  }

  async onPaymentSummaryLabelTap(tap: KeyTap): Promise<void> {
    if (tap.key === 'Send') await this.sendCashTransfer();
    // The back key ends the transfer: who only wants to change an amount need not meet his colleague again.
    else if (tap.key === 'Back') await this.closePage();
    else await this.more.tap(tap);
  }

  async sendCashTransfer(): Promise<void> {
    const { app, core, count, remarks, talk } = this;
    const handshake = talk.handshake!;
    // Nothing is set aside for a colleague who cannot be reached, or has left.
    if (!(await talk.isConnected())) return;
    await core.busy('Loading', () => handshake.turn());
    if (handshake.end) return void (await talk.tellEnd());
    if (handshake.own || handshake.theirs) return;
    const id = crypto.randomUUID();
    const handed = count.entered;
    const isNoted = await core.busy('Loading', () =>
      noteOffer(app, id, { ...remarks, handed, partner: this.#person }, this.unsaved.saved),
    );
    // The money may have gone another way since he has counted it.
    if (!isNoted) return void (await count.read());
    handshake.offer({ id, lines: sentPayments(handed) });
    talk.show();
  }

  // What is handed over -----------------------------------------------------------------------------------------------

  get payments(): readonly HandedPayment[] {
    return this.page?.name === 'summary' ? sentPayments(this.count.entered) : this.talk.lines;
  }
  get shown(): readonly HandedPayment[] {
    const searched = fold(this.search);
    return this.payments.filter(({ PaymentNumber }) => fold(PaymentNumber).includes(searched));
  }
  get totalText(): string {
    const value = this.utils.moneyText(totalOf(this.payments));
    return `${value} ${this.core.getSetting('CurrencySymbol', '')}`;
  }

  /** What a supervisor may have to allow before he takes it. */
  async #mayTake(): Promise<boolean> {
    const { app, asker, data, payments, transferVou: vou } = this;
    const standing = await data.transaction((tx) => readStanding(app, tx));
    return agree(takenLimits, { app, payments, standing, vou }, asker);
  }

  async onTalkTap(tap: KeyTap): Promise<void> {
    if (!(await this.more.tap(tap))) await this.talk.onTap(tap.key);
  }

  async takeNote(): Promise<void> {
    const { Note, RefNo } = this.remarks;
    const answer = await this.tolka.showMoreInfo({
      labelTitle: texts.noteAndReference,
      ReferenceNumber: RefNo ?? '',
      PaymentNote: Note ?? '',
    });
    if (!answer) return;
    this.remarks = { Note: answer.PaymentNote || null, RefNo: answer.ReferenceNumber || null };
    this.unsaved.keep();
  }

  async printCashTransferVouDraft(): Promise<void> {
    const { app, core, count, facts, remarks, talk, tolka, transferVou: vou } = this;
    if (!(await tolka.getVouPri('CASHTRANSFER', tolka.VouPrivilegPrintDraft)))
      return core.showMessage('NoPrivilegeToAccess');
    const { isSender } = talk;
    // The payments as they are on this phone tell what is left of them.
    const payments = isSender && !talk.handshake?.own ? count.entered.map(handedPayment) : this.payments;
    if (payments.length === 0) return core.showMessage('EnterAmount');
    const name = { VoucherCode: 'CASHTRANSFER', VoucherType: vou.VouTypeID, VoucherNumber: vou.VouNumber };
    await app.printing.printDraft(name, (tx) =>
      insertTransfer(new DocumentSave(app, tx), vou, {
        ...remarks,
        id: '',
        status: TransferStatus.accepted,
        isSender,
        payments,
        ownerId: facts.ownerId,
        partner: this.#person,
      }),
    );
  }

  // The way out -------------------------------------------------------------------------------------------------------

  async onBackButtonTap(): Promise<boolean> {
    const { page, talk } = this;
    if (!talk.handshake || page?.name === 'partners') return false;
    const isChoosing = page?.name !== 'talk';
    if (!isChoosing || (await talk.asks('ExitCashTransfer'))) await talk.back();
    return true;
  }
}

const actions: readonly ScreenAction<CashTransferController>[] = [
  { key: 'Note', icon: 'edit', text: texts.noteAndReference, tap: (screen) => screen.takeNote() },
  { key: 'Print', icon: 'print', text: texts.draft, tap: (screen) => screen.printCashTransferVouDraft() },
  openDrawer,
];
