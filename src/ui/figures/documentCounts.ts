/** So many documents, as the name of what they come to: "12 invoices". */
import { texts } from '../../base/translations.ts';

export const documentCounts = texts({
  invoices: [
    '{0|1 invoice|# invoices}',
    '{0|فاتورة واحدة|فاتورتان|# فواتير|# فاتورة}',
    '{0|1 facture|# factures}',
  ],
  returns: [
    '{0|1 return|# returns}',
    '{0|مرتجع واحد|مرتجعان|# مرتجعات|# مرتجعًا|# مرتجع}',
    '{0|1 retour|# retours}',
  ],
  receipts: [
    '{0|1 receipt|# receipts}',
    '{0|سند قبض واحد|سندا قبض|# سندات قبض|# سند قبض}',
    '{0|1 reçu|# reçus}',
  ],
});
