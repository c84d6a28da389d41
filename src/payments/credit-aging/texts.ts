import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Debts by age', 'أعمار الديون', 'Balance âgée'],
  customerCreditAging: ['Open invoices', 'الفواتير المفتوحة', 'Factures ouvertes'],
  intervals: ['Periods', 'الفترات', 'Périodes'],
  overdue: ['Overdue', 'متأخرة', 'En retard'],
  age: ['{0}–{1} days', '{0}–{1} يومًا', '{0}–{1} jours'],
  ageFrom: ['{0}+ days', '{0} يومًا فأكثر', '{0}+ jours'],
  due: ['In {0}–{1} days', 'خلال {0}–{1} يومًا', 'Dans {0}–{1} jours'],
  dueFrom: ['In {0}+ days', 'بعد {0} يومًا فأكثر', 'Dans {0}+ jours'],
  owes: ['Left to pay', 'المتبقي للدفع', 'Reste à payer'],
  invoices: [
    '{0|1 invoice|# invoices}',
    '{0|فاتورة واحدة|فاتورتان|# فواتير|# فاتورة}',
    '{0|1 facture|# factures}',
  ],
  nobody: ['Nobody owes anything here', 'لا ديون في هذه الفترة', 'Aucune dette sur cette période'],
  noInvoices: ['No open invoices here', 'لا توجد فواتير مفتوحة هنا', 'Aucune facture ouverte ici'],
});
