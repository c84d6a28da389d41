import type { App } from '../../app.ts';
import type { ListedCustomer } from './queries.ts';

/** Printed codes begin with the company's own mark, which keeps customers apart from items. */
export function findByBarcode<Row extends Pick<ListedCustomer, 'CustomerBarcode'>>(
  { tolka }: App,
  customers: readonly Row[],
  scan: string,
): Row | undefined {
  const prefix = tolka.getSetting('CustomerBarcodePrefix', '');
  const code = scan.slice(prefix.length);
  if (!prefix || !code || !scan.startsWith(prefix)) return undefined;
  return customers.find(({ CustomerBarcode }) => CustomerBarcode === code);
}
