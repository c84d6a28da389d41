/*
 * Holds the words of the open invoices in English, Arabic and French, in that order within each
 * entry. The default export is read by the view and the screen definition, in part under names put
 * together at run time. The call of `messages` at the end stands apart from that export and runs
 * as the module is loaded.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The names of the tabs, the filters and `order1` to `order5` have to stay as they are, since the
 * view finds them by key. `{0}` takes the value passed along. In `invoices` the count also chooses
 * the form, with `#` for the number: 1 gives "1 invoice", 3 gives "3 invoices". Arabic needs five
 * forms, and its first two leave the number out, as the words themselves say one or two.
 */
export default texts({
  title: ['Open invoices', 'الفواتير المستحقة', 'Factures ouvertes'],
  helpDue: [
    'Shows what should have been paid by now.',
    'يعرض ما كان يجب سداده حتى الآن.',
    'Affiche ce qui aurait déjà dû être payé.',
  ],
  helpCollect: [
    'Tap an invoice to collect the money.',
    'اضغط على فاتورة لتحصيل مبلغها.',
    'Touchez une facture pour encaisser.',
  ],

  // Whose, and which
  customers: ['Customers', 'العملاء', 'Clients'],
  All: ['All customers', 'جميع العملاء', 'Tous les clients'],
  Planned: ["Today's route", 'خط سير اليوم', 'Tournée du jour'],
  filters: ['Show', 'عرض', 'Afficher'],
  TotalInvoices: ['All', 'الكل', 'Toutes'],
  DueInvoices: ['Due', 'مستحقة', 'Échues'],
  NearDueInvoices: ['Due soon', 'تستحق قريبًا', 'Bientôt dues'],
  InProcess: ['In process', 'قيد التحصيل', 'En cours'],
  inProcessMore: [
    'Paid, but the money has not arrived yet',
    'دُفعت ولم يصل المبلغ بعد',
    "Payé, mais l'argent n'est pas encore arrivé",
  ],

  sortBy: ['Sort by', 'ترتيب حسب', 'Trier par'],
  order1: ['Customer', 'العميل', 'Client'],
  order2: ['First due', 'الأقرب استحقاقًا', 'Première échéance'],
  order3: ['Last due', 'الأبعد استحقاقًا', 'Dernière échéance'],
  order4: ['Oldest invoice', 'أقدم فاتورة', 'Facture la plus ancienne'],
  order5: ['Newest invoice', 'أحدث فاتورة', 'Facture la plus récente'],

  search: ['Search invoices', 'بحث عن فاتورة', 'Rechercher une facture'],
  noneFound: ['No invoice found', 'لا توجد فاتورة مطابقة', 'Aucune facture trouvée'],
  searchHint: [
    'Try a part of the customer or of the number.',
    'جرّب جزءًا من اسم العميل أو من الرقم.',
    'Essayez une partie du client ou du numéro.',
  ],
  noneUnder: ['No invoice under “{0}”', 'لا فواتير ضمن «{0}»', 'Aucune facture sous « {0} »'],

  invoices: [
    '{0|# invoice|# invoices}',
    '{0|فاتورة واحدة|فاتورتان|# فواتير|# فاتورة|# فاتورة}',
    '{0|# facture|# factures}',
  ],
  print: ['Print', 'طباعة', 'Imprimer'],

  // The supervisor's plan
  filter: ['Filter', 'تصفية', 'Filtrer'],
  refresh: ['Refresh', 'تحديث', 'Actualiser'],
  updated: ['As of: {0}', 'آخر تحديث: {0}', 'Mise à jour : {0}'],
  noPlan: ['No figures yet', 'لا توجد بيانات بعد', 'Pas encore de chiffres'],
  noPlanMore: [
    'The company tells what your team has to collect.',
    'تخبرك الشركة بما على فريقك تحصيله.',
    "L'entreprise indique ce que votre équipe doit encaisser.",
  ],
});

// These are not in the default export, so the view cannot reach them through `texts`. The dot
// belongs to the quoted key, which adds a second sentence to `noPendingInvoice`.
messages({
  noPendingInvoice: ['No invoice is open', 'لا توجد فواتير مستحقة', "Aucune facture n'est ouverte"],
  'noPendingInvoice.more': [
    'Your customers have paid everything.',
    'سدد عملاؤك جميع فواتيرهم.',
    'Vos clients ont tout payé.',
  ],
  noCollectionInvoice: [
    'This customer has no open invoice',
    'لا توجد فواتير مستحقة على هذا العميل',
    "Ce client n'a aucune facture ouverte",
  ],
  NotAllowCreditCollectionThroughCollectionPlan: [
    'This customer pays during a visit only',
    'يُحصَّل من هذا العميل أثناء الزيارة فقط',
    'Ce client ne paie que pendant une visite',
  ],
});
