/**
 * Goods that the customer has asked to give back wait until a salesman fetches them. Only the company knows these requests. The
 * salesman fetches what one of them says, or refuses it.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../../base/dates.ts';
import { messages, texts as textsOf } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { tellWhy } from '../../../data/outcomes.ts';
import { sql } from '../../../data/sql.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { dateTime, decimal, int, type Row, type Table, text } from '../../../data/tables/table.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, type LabelChange, type LabelKeyup, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { code } from '../../../kit/number.ts';
import { blank, searchOrScan } from '../../../kit/parts.ts';
import { Approvals } from '../../../ui/access-card/Approvals.ts';
import { fetchInvoice, listedInvoice } from '../../earlier-invoices/companyInvoices.ts';
import { InvoiceFilter } from '../../earlier-invoices/InvoiceFilter.ts';
import { dayChips } from '../../earlier-invoices/InvoicePickingView.ts';
import filterTexts from '../../earlier-invoices/texts.ts';
import { returnWholeInvoice } from '../../model/entries/returnedQuantity.ts';
import { endPickup, fetchedRequests } from '../../model/sources/customerRequests.ts';
import { kindOf } from '../../model/voucherKinds.ts';
import { BulkAsker } from '../asking/BulkAsker.ts';
import { VoucherPage } from '../VoucherPage.ts';
import { chooseItems, itemsChip } from './InvoicePickerPage.ts';

declare global {
  interface VoucherPages {
    pickupRequests: PickupRequestsPage;
  }
}

messages({
  RejectReturnRequestMessage: ['Refuse this request?', 'هل تريد رفض هذا الطلب؟', 'Refuser cette demande ?'],
  'RejectReturnRequestMessage.more': [
    'The goods stay with the customer.',
    'ستبقى البضاعة لدى العميل.',
    'Les marchandises restent chez le client.',
  ],
  'RejectReturnRequestMessage.yes': ['Refuse', 'رفض', 'Refuser'],
  ALLREJRRUPONPIK: [
    'Refusing a request needs an approval',
    'رفض الطلب يحتاج إلى موافقة',
    'Refuser une demande exige une autorisation',
  ],
});

const texts = textsOf({
  title: ['Goods to fetch', 'بضاعة للاستلام', 'Articles à récupérer'],
  why: [
    'The customer wants to give these goods back. Choose what you fetch now.',
    'يريد العميل إرجاع هذه البضاعة. اختر ما تستلمه الآن.',
    'Le client veut rendre ces articles. Choisissez ce que vous récupérez.',
  ],
  search: ['Number of the request', 'رقم الطلب', 'Numéro de la demande'],
  refuse: ['Refuse {0}', 'رفض {0}', 'Refuser {0}'],
  none: ['No request is waiting', 'لا توجد طلبات في الانتظار', 'Aucune demande en attente'],
  notAsked: [
    'The requests are at the company',
    'الطلبات موجودة لدى الشركة',
    "Les demandes sont à l'entreprise",
  ],
  notAskedMore: [
    'You need a network to see them. Other goods can come back without one.',
    'تحتاج إلى شبكة لعرضها. يمكن إرجاع بضاعة أخرى بدونها.',
    "Il faut un réseau pour les voir. D'autres articles peuvent être repris sans réseau.",
  ],
  another: ['Another return', 'مرتجع آخر', 'Autre retour'],
  refresh: ['Refresh', 'تحديث', 'Actualiser'],
});

/** What the company tells of a request, with the invoice that the goods were sold with. */
const requests = {
  columns: {
    ...listedInvoice.columns,
    ReturnRequestID: int,
    ReturnRequestNumber: text,
    ReturnRequestDate: dateTime,
    ReturnRequestTotalVal: decimal,
  },
};
type ReturnRequest = Row<Table<(typeof requests)['columns']>>;

/** The values of `AllowRejectReturnRequestUponPickup` with which the salesman may refuse. */
const Refusal = { asked: 2, approved: 3 };

const TYPE = sql<{ VouTypeID: number }>`SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode = 'RETRNREQST'`;

export default class PickupRequestsPage extends VoucherPage {
  readonly filter = new InvoiceFilter();
  /** Items, of which one has to be on the request. */
  #items: readonly number[] = [];
  /** The requests that wait; unknown before the company has told them. */
  requests: readonly ReturnRequest[] | undefined;
  #type = 0;

  titlebar(): Titlebar {
    return { title: texts.title };
  }

  // What is listed --------------------------------------------------------------------------------------------------

  async comesFirst(): Promise<boolean> {
    const { config, customerData, featureCode, tolka, voucher } = this.screen;
    const { fetchesRequests } = kindOf(featureCode, config.isReturnRequest === 1);
    if (!fetchesRequests || tolka.getSetting('openReturnRequestAfterReturn', 0) === 0) return false;
    // After a restart he goes on with what he has.
    if (voucher.filled.length > 0) return voucher.header.fetchedRequest !== null;
    if (customerData.PendingReturnRequestCount <= 0) return false;
    await this.getReturnRequestOnline();
    return true;
  }

  /** Asks the company for them. With a scanned number, the days that were chosen do not count. */
  async getReturnRequestOnline({ isByBarcode = false } = {}): Promise<void> {
    const { core, data, sync, voucher } = this.screen;
    const { filterDate, filterText, toFilterDate } = this.filter;
    const { CustomerID } = voucher.terms;
    const asked = await core.busy('Loading', () =>
      sync.request<{ data: unknown[] }>(
        'GetReturnRequestForReturn',
        {
          customerId: CustomerID,
          filterText: filterText.trim(),
          lineOfBusinessID: voucher.header.LOBID ?? -1,
          fromDate: isByBarcode ? null : filterDate,
          toDate: isByBarcode ? null : toFilterDate,
          selectedItem: this.#items.join() || null,
        },
        { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] },
      ),
    );
    if (!asked.ok) return tellWhy(core, asked);
    // The company may not have heard yet of what was fetched here.
    const fetched = await data.transaction(async (tx) => {
      this.#type = (await tx.getRecord(TYPE))?.VouTypeID ?? 0;
      return fetchedRequests(tx, CustomerID, this.#type);
    });
    const waiting = asRows(requests, asked.reply.data, ['ReturnRequestID', 'ReturnRequestNumber']);
    this.requests = waiting.filter(({ ReturnRequestNumber }) => !fetched.includes(ReturnRequestNumber));
  }

  // What is done with one -------------------------------------------------------------------------------------------

  onReturnRequestListItemTap = async ({ key, record }: RecordTap<ReturnRequest>): Promise<void> => {
    if (key !== 'RejectReturnRequest') return this.#fetch(record);
    const { app, core } = this.screen;
    const approvals = new Approvals(app);
    if (this.#refusal === Refusal.asked) {
      if ((await core.showConfirmMessage('RejectReturnRequestMessage')) !== true) return;
    } else if (!(await approvals.ask('ALLREJRRUPONPIK', this.#described(record)))) return;
    await this.rejectReturnRequest(record.ReturnRequestID, approvals);
  };

  get #refusal(): number {
    return this.screen.tolka.getSetting('AllowRejectReturnRequestUponPickup', 0);
  }

  /** What the supervisor sees of a request. */
  #described(request: ReturnRequest) {
    const { customerData } = this.screen;
    const { CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4, CustomerNumber } =
      customerData;
    const { ReturnRequestDate, ReturnRequestNumber, ReturnRequestTotalVal } = request;
    const { InvoiceDate, InvoiceNumber, InvoiceTotalVal } = request;
    return {
      messageCode: 'ALLREJRRUPONPIK',
      ACCustomField9: JSON.stringify({
        ReturnRequestNumber,
        ReturnRequestDate,
        ReturnRequestTotalVal,
        InvoiceNumber,
        InvoiceDate,
        InvoiceTotalVal,
        CustomerDescLan1,
        CustomerDescLan2,
        CustomerDescLan3,
        CustomerDescLan4,
        CustomerNumber,
      }),
    };
  }

  async rejectReturnRequest(returnRequestID: number, approvals: Approvals): Promise<void> {
    const { core, data, sync, voucher } = this.screen;
    const told = await core.busy('RejectVoucher', () =>
      sync.request(
        'RejectReturnRequest',
        { returnRequestID },
        { standard: ['hhVersion', 'dbVersion', 'companyId'] },
      ),
    );
    if (!told.ok) return tellWhy(core, told);
    await data.transaction(async (tx) => {
      await endPickup(tx, voucher.terms.CustomerID);
      await approvals.save(tx);
    });
    await this.getReturnRequestOnline();
  }

  /** The return holds what the request says, for what it cost. */
  async #fetch(request: ReturnRequest): Promise<void> {
    const { app, core, itemList, pages, voucher } = this.screen;
    const { CustomerID } = voucher.terms;
    const invoice = await core.busy('retrieveInvoice', () =>
      fetchInvoice(app, 'GetReturnRequestForReturnDetails', CustomerID, request),
    );
    if (!invoice) return;
    if (!(await this.screen.returnFrom(invoice))) return core.showMessage('NoLoadedItems');
    const asker = new BulkAsker(this.screen);
    await returnWholeInvoice({ app, voucher: this.screen.voucher }, asker);
    await asker.tell();
    if (this.screen.voucher.filled.length === 0) return;
    const fetchedRequest = { type: this.#type, number: request.ReturnRequestNumber };
    this.screen.voucher.change({ fetchedRequest });
    pages.items.noteFilled();
    itemList.showAll();
    this.screen.show('items');
  }

  // The foot --------------------------------------------------------------------------------------------------------

  onReturnRequestLabelTap = async ({ key, element }: KeyTap): Promise<void> => {
    const { device, voucher } = this.screen;
    if (key === 'barcode') return void (await device.showBarcodeScanner());
    if (key === 'refresh') return this.getReturnRequestOnline();
    if (key.endsWith('Date')) {
      await this.filter.onTap(this.screen, key, element);
      return this.getReturnRequestOnline();
    }
    if (key === 'itemsFilter') {
      const chosen = await chooseItems(this.screen, this.#items);
      if (!chosen) return;
      this.#items = chosen;
      return this.getReturnRequestOnline();
    }
    if (key !== 'another') return;
    // Nothing is left of a request that was looked at.
    if (voucher.rfi) await this.screen.load({ header: {}, lines: [] });
    const { vendorRequests } = this.screen.pages;
    this.screen.show((await vendorRequests.comesFirst()) ? 'vendorRequests' : 'items');
  };

  onReturnRequestLabelChange = ({ key, value }: LabelChange): void => {
    if (key === 'filterText') this.filter.filterText = value;
  };

  onReturnRequestLabelKeyup = async ({ key, event }: LabelKeyup): Promise<void> => {
    if (key === 'filterText' && event.key === 'Enter') await this.getReturnRequestOnline();
  };

  async readBarcode(scan: string): Promise<void> {
    this.filter.filterText = scan;
    await this.getReturnRequestOnline({ isByBarcode: true });
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const { filter, requests, screen } = this;
    const on = label({
      tap: this.onReturnRequestLabelTap,
      input: this.onReturnRequestLabelChange,
      keyup: this.onReturnRequestLabelKeyup,
    });
    return html`
      ${requests?.length ? html`<div class="strip"><span>${this.text(texts.why)}</span></div>` : nothing}
      <div class="chips" role="group" aria-label=${this.text(filterTexts.filters)} ${on}>${dayChips(screen, filter)}${itemsChip(screen, this.#items)}</div>
      <div class="body">
        ${list({
          rows: requests ?? [],
          row: (request) => this.#row(request),
          key: ({ ReturnRequestID }) => ReturnRequestID,
          tap: this.onReturnRequestListItemTap,
          blank: requests
            ? blank('goodsBack', this.text(texts.none))
            : blank('offline', this.text(texts.notAsked), this.text(texts.notAskedMore)),
        })}
      </div>
      <footer class="foot" ${on}>
        ${searchOrScan('filterText', this.text(texts.search), filter.filterText, this.text(filterTexts.scan))}
        <div class="acts">
          <button class="btn" key="refresh">${icon('sync')}${this.text(texts.refresh)}</button>
          <button class="btn ${requests?.length ? '' : 'main'}" key="another">${this.text(texts.another)}</button>
        </div>
      </footer>`;
  }

  #row(request: ReturnRequest): TemplateResult {
    const { ReturnRequestDate, ReturnRequestNumber, ReturnRequestTotalVal, InvoiceNumber } = request;
    return html`<div class="branch" style="--depth: 0">
      <button class="row" key="request">
        <span class="name">${code(ReturnRequestNumber)}</span>
        <span class="end">${this.screen.utils.money(ReturnRequestTotalVal)}</span>
        <span class="meta"><span>${code(InvoiceNumber)}</span><span>${toDMYString(ReturnRequestDate)}</span></span>
      </button>
      ${
        Object.values(Refusal).includes(this.#refusal)
          ? html`<button class="tool" key="RejectReturnRequest"
              aria-label=${this.text(texts.refuse, ReturnRequestNumber)}>${icon('ban')}</button>`
          : nothing
      }
    </div>`;
  }
}
