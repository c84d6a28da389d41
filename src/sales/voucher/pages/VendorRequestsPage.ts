/** Goods in the customer's shop that colleagues have listed for the vendor to take back: a return fetches them. */
import { sumOf } from '../../../base/arrays.ts';
import type { DocumentSave } from '../../../core/product/saveDocument.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { Item } from '../../../data/tables/items.ts';
import { VendorRequestState } from '../../../data/tables/vendorRequests.ts';
import {
  closeVendorRequests,
  fillFromVendorRequests,
  readVendorRequests,
  type VendorRequest,
} from '../../model/sources/customerRequests.ts';
import { BulkAsker } from '../asking/BulkAsker.ts';
import { type RequestRules, RequestsPage, type ShownRequest } from '../requests/RequestsPage.ts';
import texts from '../requests/texts.ts';

declare global {
  interface VoucherPages {
    vendorRequests: VendorRequestsPage;
  }
}

const ITEM = sql<Item, [itemId: number]>`SELECT * FROM bfrdItem WHERE ItemID = ?`;

export default class VendorRequestsPage extends RequestsPage<VendorRequest> {
  readonly title = texts.vendorRequests;
  readonly why = texts.whyVendor;
  readonly rules: RequestRules = {
    opens: 'openRTVfterReturn',
    without: { setting: 'AllowOpenReturnWithoutRTV', approval: 'RTVRETURN' },
    reject: {
      setting: 'allowDeleteRTV',
      approval: 'RTVREJECT',
      key: 'deleteRTVRequestOrder',
      question: 'CancelRTVRequestConfirmation',
      nothingTicked: 'selectRTVToCancel',
    },
    refreshKey: 'refreshRTV',
  };

  get isTaken(): boolean {
    return this.screen.voucher.kind.takesVendorRequests;
  }
  get selected(): readonly string[] {
    return this.screen.voucher.header.SelectedReturnRTVArray;
  }

  shown(request: VendorRequest): ShownRequest {
    const { items, ReturnToVendorDate, ReturnToVendorNumber, ReturnToVendorNote, ReturnToVendorRefNumber } =
      request;
    return {
      number: ReturnToVendorNumber,
      date: ReturnToVendorDate,
      about: [ReturnToVendorRefNumber, ReturnToVendorNote].filter(Boolean).join(' · '),
      value: sumOf(items, ({ ReturnToVendorItemTotalVal }) => ReturnToVendorItemTotalVal),
    };
  }

  read = readVendorRequests;

  async fill(requests: readonly VendorRequest[]): Promise<boolean> {
    const { core, data, voucher } = this.screen;
    const asker = new BulkAsker(this.screen);
    const unknown = await fillFromVendorRequests(this.screen, requests, asker);
    if (unknown !== undefined) {
      const item = await data.transaction((tx) => tx.getRecord(ITEM, unknown));
      await core.showMessage('ItemNotAssign', [item ? this.screen.lan(item, 'ItemName') : unknown]);
    }
    await asker.tell();
    return voucher.filled.length > 0;
  }

  async reject(
    tx: Transaction,
    save: DocumentSave,
    requests: readonly VendorRequest[],
  ): Promise<string | undefined> {
    const { action, voucher } = this.screen;
    const { CustomerID } = voucher.terms;
    const numbers = requests.map(({ ReturnToVendorNumber }) => ReturnToVendorNumber);
    const { rejected } = VendorRequestState;
    const { closed, gone } = await closeVendorRequests(tx, CustomerID, numbers, rejected, save.madeBy.YearID);
    for (const { ReturnToVendorDate, ReturnToVendorNumber, ReturnToVendorType } of closed) {
      const request = [CustomerID, ReturnToVendorType, ReturnToVendorNumber, ReturnToVendorDate] as const;
      await save.demand(action.onRejectRTVRequest(tx, ...request));
    }
    return gone;
  }
}
