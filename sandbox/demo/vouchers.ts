/** The numbering records of the owner, with the next serial of each kind. */
import { bfrdOwnerVou } from '../../src/data/tables/vouchers.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';

const kind = (
  VouTypeID: number,
  VouTypeCode: string,
  VouPrefix: string,
  CurrentSerial: number,
  names: Names,
) => ({
  VouTypeID,
  VouTypeCode,
  VouPrefix,
  CurrentSerial,
  VouTypeBarcodeID: 1,
  ...inLan('VouTypeName', names),
});
type Names = Parameters<typeof inLan>[1];

export const voucherKinds = [
  kind(4, 'CASHINV', 'INV', 7, ['Cash invoice', 'فاتورة نقدية', 'Facture au comptant']),
  kind(5, 'CREDITINV', 'CRD', 12, ['Credit invoice', 'فاتورة آجلة', 'Facture à crédit']),
  kind(9, 'FREEINV', 'FRE', 3, ['Free invoice', 'فاتورة مجانية', 'Facture gratuite']),
  kind(10, 'RETURN', 'RET', 4, ['Return', 'مرتجع', 'Retour']),
  kind(62, 'RETRNREQST', 'RRQ', 2, ['Return request', 'طلب إرجاع', 'Demande de retour']),
  kind(1, 'ORDER', 'ORD', 31, ['Order', 'طلبية', 'Commande']),
  kind(2, 'FREEORDER', 'FOR', 1, ['Free order', 'طلبية مجانية', 'Commande gratuite']),
  kind(3, 'RECEIPT', 'REC', 18, ['Receipt', 'سند قبض', 'Reçu']),
  kind(69, 'ADVANCENOTE', 'ADV', 1, ['Advance payment', 'دفعة مقدمة', 'Acompte']),
  kind(105, 'PRICEQUOTATION', 'QUO', 5, ['Price quotation', 'عرض سعر', 'Devis']),
  kind(93, 'CUSSTOCKREQ', 'CSR', 1, ['Customer stock request', 'طلب مخزون عميل', 'Demande de stock client']),
  kind(1001, 'LOGSERIAL', '', 1, ['Activity log', 'سجل النشاط', "Journal d'activité"]),
  kind(1002, 'ACREASON', 'ACR', 1, ['Approval', 'موافقة', 'Autorisation']),
];

export default demo(() => [rows(bfrdOwnerVou, voucherKinds)]);
