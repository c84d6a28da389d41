/*
 * Holds the wording for customers left out of a route: messages found by key, and the screen's own
 * texts as properties.
 */
import { messages, texts } from '../../base/translations.ts';

// ENDJRNYUNVISIT equals UNVISITED.code, and the controller asks for SelectCustomerFirts in just
// this spelling, so neither key can change alone.
messages({
  ENDJRNYUNVISIT: ['Why were they not visited?', 'لماذا لم تتم زيارتهم؟', 'Pourquoi pas de visite ?'],
  SelectCustomerFirts: ['Choose customers first', 'اختر العملاء أولًا', "Choisissez d'abord des clients"],
  AddReasonsForCustomers: [
    'Some customers have no reason yet',
    'لا يزال بعض العملاء بلا سبب',
    "Certains clients n'ont pas encore de motif",
  ],
});

/**
 * The placeholder in customers takes the number of customers the next reason will go to.
 */
export default texts({
  title: ['Customers not visited', 'عملاء لم تتم زيارتهم', 'Clients non visités'],
  withoutReason: ['Without reason', 'بلا سبب', 'Sans motif'],
  allDays: ['All days', 'كل الأيام', 'Tous les jours'],
  selectAll: ['All', 'الكل', 'Tous'],
  giveReason: ['Give a reason', 'إضافة سبب', 'Donner un motif'],
  customers: ['Customers: {0}', 'العملاء: {0}', 'Clients : {0}'],
  tickFirst: ['Tick customers first', 'حدد العملاء أولًا', 'Cochez des clients'],
  done: ['Done', 'تم', 'Terminer'],
  allExplained: ['All have a reason', 'لكل العملاء سبب', 'Tous ont un motif'],
});
