/*
 * Holds the words of document tracking, each in English, Arabic and French, in that order. The
 * words of the delivery box are handed to `messages` on loading and found by name; the others are
 * exported as one object, which the screen, its view and the list of kinds read by property.
 * Places such as {0} are filled by whoever shows the text, so a translation has to keep them all.
 */
import { messages, texts } from '../../base/translations.ts';

// The first name is that of the template in the view, and the part after the dot is the button it
// lists. {0} takes the voucher number: 1042 gives "Delivery of 1042".
messages({
  vocherTrackingDetailsMessage: ['Delivery of {0}', 'تسليم {0}', 'Livraison de {0}'],
  'vocherTrackingDetailsMessage.button1': ['Close', 'إغلاق', 'Fermer'],
});

/**
 * In lastDays the number picks one of the forms between the bars and replaces #: 1 gives "Last
 * day" and 7 gives "Last 7 days". Arabic has five forms where English and French have two, so the
 * count of forms belongs to the language and must not be evened out.
 */
export default texts({
  title: ['Track documents', 'متابعة المستندات', 'Suivi des documents'],

  order: ['Order', 'طلبية', 'Commande'],
  freeOrder: ['Free order', 'طلبية مجانية', 'Commande gratuite'],
  returnRequest: ['Return request', 'طلب إرجاع', 'Demande de retour'],
  creditNoteRequest: ['Credit note request', 'طلب إشعار دائن', "Demande d'avoir"],
  creditNote: ['Credit note', 'إشعار دائن', 'Avoir'],
  exchange: ['Goods exchange', 'تبادل بضاعة', 'Échange de marchandises'],
  cashTransfer: ['Cash transfer', 'تحويل نقد', 'Transfert de caisse'],

  kinds: ['Documents', 'المستندات', 'Documents'],
  days: ['Days', 'الأيام', 'Jours'],
  customers: ['Customers', 'العملاء', 'Clients'],
  lastDays: [
    '{0|Last day|Last # days}',
    '{0|آخر يوم|آخر يومين|آخر # أيام|آخر # يومًا|آخر # يوم}',
    '{0|Dernier jour|# derniers jours}',
  ],
  fromTo: ['{0} to {1}', '{0} إلى {1}', '{0} au {1}'],
  filter: ['Filter: {0}', 'تصفية: {0}', 'Filtrer : {0}'],
  showAll: ['Show all', 'عرض الكل', 'Tout afficher'],

  asking: ['Asking the company', 'جارٍ سؤال الشركة', "Demande à l'entreprise"],
  none: ['Nothing was sent in these days', 'لم يُرسل شيء في هذه الأيام', 'Rien envoyé ces jours-ci'],
  noneHint: [
    'Orders, requests and transfers appear here once they are saved, with what the company does about them.',
    'تظهر الطلبيات والطلبات والتحويلات هنا بعد حفظها، مع ما تفعله الشركة بشأنها.',
    "Les commandes, demandes et transferts apparaissent ici une fois enregistrés, avec la suite que l'entreprise y donne.",
  ],
  noneFound: ['Nothing fits the filter', 'لا شيء يطابق التصفية', 'Rien ne correspond au filtre'],
  unreached: ['The company does not answer', 'الشركة لا تجيب', "L'entreprise ne répond pas"],
  unreachedHint: [
    'Only the company knows how far it is. Try again when you are back online.',
    'الشركة وحدها تعرف أين وصلت. حاول مرة أخرى عند عودة الاتصال.',
    "Seule l'entreprise sait où elle en est. Réessayez une fois reconnecté.",
  ],
  again: ['Try again', 'إعادة المحاولة', 'Réessayer'],

  refused: ['Not accepted', 'لم يُقبل', 'Non accepté'],

  asSent: ['As in the document', 'كما في المستند', 'Comme sur le document'],

  total: ['Total', 'المجموع', 'Total'],
  invoiced: ['{0} invoiced', 'المفوتر {0}', '{0} facturés'],
  invoice: ['Invoice', 'الفاتورة', 'Facture'],
  requestedOn: ['Requested on', 'تاريخ الطلب', 'Demandé le'],
  reason: ['Reason', 'السبب', 'Motif'],

  delivery: ['Delivery', 'التسليم', 'Livraison'],
  place: ['Place', 'المكان', 'Lieu'],
  address: ['Address', 'العنوان', 'Adresse'],
  deliveredOn: ['Delivery day', 'يوم التسليم', 'Jour de livraison'],
  pickedUpOn: ['Pick-up day', 'يوم الاستلام', "Jour d'enlèvement"],
  note: ['Note', 'ملاحظة', 'Note'],
});
