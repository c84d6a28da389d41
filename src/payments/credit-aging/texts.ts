/*
 * Holds the wording of the debts by age, each entry in English, Arabic and French in that order.
 * Forms parted by bars depend on the number given, and Arabic has more of them, such as one for
 * exactly two.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Debts by age', 'أعمار الديون', 'Balance âgée'],
  customerCreditAging: ['Open invoices', 'الفواتير المفتوحة', 'Factures ouvertes'],
  intervals: ['Periods', 'الفترات', 'Périodes'],
  owes: ['Left to pay', 'المتبقي للدفع', 'Reste à payer'],
  invoices: [
    '{0|1 invoice|# invoices}',
    '{0|فاتورة واحدة|فاتورتان|# فواتير|# فاتورة}',
    '{0|1 facture|# factures}',
  ],
  nobody: ['Nobody owes anything here', 'لا ديون في هذه الفترة', 'Aucune dette sur cette période'],
  noInvoices: ['No open invoices here', 'لا توجد فواتير مفتوحة هنا', 'Aucune facture ouverte ici'],
});
