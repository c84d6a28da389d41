/**
 * The indexed object store (`this.data.objects`): whole objects that outlive a download. Each store knows its records
 * by one of their fields.
 *
 *   await this.data.objects.put('KpiStore', { kpiName: 'SalesSummary', data });
 *   const summary = await this.data.objects.get<SalesSummary>('KpiStore', 'SalesSummary');
 */
import type { Records } from '../platform/storage/Storage.ts';

const KEY_FIELDS = {
  /** The upload batches that the company has not confirmed. */
  SyncUpload: 'SYNCREC',
  /** The held invoices of a point of sale. */
  InProcessInvoices: 'POSINV',
  /** Those who have bought at a counter, for the papers. */
  POSCustomers: 'POSCUS',
  /** The name of a browser that begins anew. */
  DeviceName: 'name',
  /** Key figures as the company sent them last. */
  KpiStore: 'kpiName',
} as const;

type StoreName = keyof typeof KEY_FIELDS;
type StoreRecord<Name extends StoreName> = { [Field in (typeof KEY_FIELDS)[Name]]: string };

export class ObjectStore {
  #records: Records;

  constructor(records: Records) {
    this.#records = records;
  }

  async get<Stored extends object>(store: StoreName, key: string): Promise<Stored | undefined> {
    return (await this.#records.get(`${store}/${key}`)) as Stored | undefined;
  }

  /** Takes the place of the record with the same key. Durable once the promise has resolved. */
  put<Name extends StoreName, Stored extends StoreRecord<Name>>(store: Name, record: Stored): Promise<void> {
    const key = (record as Record<string, string>)[KEY_FIELDS[store]];
    return this.#records.set(`${store}/${key}`, record);
  }

  delete(store: StoreName, key: string): Promise<void> {
    return this.#records.delete(`${store}/${key}`);
  }
}
