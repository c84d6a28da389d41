/** What only a supervisor may allow, for which reasons, and the keys of the codes by which he does. */
import {
  bfrdACParameter,
  bfrdACPrivileges,
  bfrdACTransaction,
  bfrdAccessCard,
  bfrdDynamicACPrivileges,
  bfrdReasonUseAC,
  bfrdSupervisorOwners,
} from '../../src/data/tables/accessCards.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { inLan, type Names, rows, setting } from '../data.ts';
import { demo } from './demo.ts';
import { nameOf, staff, team } from './owners.ts';

/** Every operation that the app asks approval for, as a supervisor reads it in his list. New ones go to the end. */
// biome-ignore format: a line for each operation
const operations = {
  // The journey and the visits
  ChangePlan: ['Change the plan of the day', 'تغيير خطة اليوم', 'Changer le plan du jour'],
  BRKGPS: ['Work away from the place', 'العمل بعيدًا عن الموقع', 'Travailler loin du lieu'],
  BRKVISITSEQ: ['Visit out of turn', 'زيارة خارج الترتيب', "Visite hors de l'ordre"],
  EXDMAXVISITS: ['One more visit today', 'زيارة إضافية اليوم', "Une visite de plus aujourd'hui"],
  ENDJRNYUNVISIT: ['Customers not visited', 'عملاء لم تتم زيارتهم', 'Clients non visités'],
  VSTSTANDBYCUS: ["Visit a colleague's customer", 'زيارة عميل زميل', "Visiter le client d'un collègue"],
  BREAKSTARTBRK: ['Start the break by hand', 'بدء الاستراحة يدويًا', 'Commencer la pause à la main'],
  BREAKENDBRK: ['End the break by hand', 'إنهاء الاستراحة يدويًا', 'Finir la pause à la main'],
  ALOWREPLENSH: ['Come back to fill up the van', 'العودة لتعبئة الشاحنة', 'Revenir remplir le véhicule'],
  CHNGCUSCOORD: ["Change a customer's position", 'تغيير موقع العميل', 'Changer la position du client'],
  BRKFIELD: ['Field check on another day', 'تفتيش ميداني في غير يومه', 'Contrôle terrain un autre jour'],
  BRKACCOMPANY: ['Accompany on another day', 'مرافقة في غير يومها', 'Accompagnement un autre jour'],
  CLOCKOUT: ['Clock out early', 'تسجيل خروج مبكر', 'Pointer la sortie plus tôt'],

  // Selling
  ALLOWSALES: ['Sell to a blocked customer', 'البيع لعميل موقوف', 'Vendre à un client bloqué'],
  ALLOWORDER: ['Order for a blocked customer', 'طلبية لعميل موقوف', "Commande d'un client bloqué"],
  ALLOWDIST: ['Check a blocked shop', 'فحص بضاعة متجر موقوف', "Relevé chez un client bloqué"],
  CHNGITMPRICE: ['Change a price', 'تغيير سعر', 'Changer un prix'],
  EXDITMPRCMINMAX: ['A price beyond its limits', 'سعر خارج الحدود', 'Un prix hors limites'],
  CHNGITMDISCOUNT: ["Change an item's discount", 'تغيير خصم صنف', "Changer la remise d'un article"],
  CHNGINVDISCOUNT: ['Change the invoice discount', 'تغيير خصم الفاتورة', 'Changer la remise de la facture'],
  CHNGCSHDISCOUNT: ['Change the cash discount', 'تغيير الخصم النقدي', "Changer l'escompte"],
  BREAKPERDESCMAX: ['A discount over the percentage', 'خصم فوق النسبة المسموحة', 'Une remise au-delà du taux'],
  BREAKVALDESCMAX: ['A discount over the amount', 'خصم فوق المبلغ المسموح', 'Une remise au-delà du montant'],
  CHNITMTAX: ['Change a tax', 'تغيير ضريبة', 'Changer une taxe'],
  CHNITMCHARGE: ['Change an extra charge', 'تغيير رسم إضافي', 'Changer un supplément'],
  BONUSQTY: ['Change a bonus', 'تغيير كمية مجانية', 'Changer un gratuit'],
  ALLOWDISABLEPRO: ['Leave out a promotion', 'إلغاء عرض ترويجي', 'Écarter une promotion'],
  EXDWHQTY: ['More than the warehouse has', 'أكثر من كمية المستودع', "Plus que le stock de l'entrepôt"],
  EXDQUOTAQTY: ['More than the quota', 'أكثر من الحصة', 'Plus que le quota'],
  EXDMINQTY: ['Less than the minimum', 'أقل من الحد الأدنى', 'Moins que le minimum'],
  EXDMAXQTY: ['More than the maximum', 'أكثر من الحد الأقصى', 'Plus que le maximum'],
  EXCMINQTYORDQTY: ['Order below the minimum', 'طلبية دون الحد الأدنى', 'Commande sous le minimum'],
  BRKITMTOL: ['A weight out of tolerance', 'وزن خارج التفاوت المسموح', 'Un poids hors tolérance'],
  CHANGESERSTATUS: ['Accept serials by hand', 'قبول الأرقام التسلسلية يدويًا', 'Accepter des numéros à la main'],
  EDITORDDELV: ['Change a delivered order', 'تعديل طلبية مسلّمة', 'Modifier une commande livrée'],
  REJCTORDERDELV: ['Reject a delivery', 'رفض تسليم', 'Refuser une livraison'],
  ALLOWDELIVERY: ['Deliver outside a visit', 'التسليم خارج الزيارة', 'Livrer hors visite'],
  ALOWEDITORDQUO: ['Change an order from a quotation', 'تعديل طلبية من عرض سعر', "Modifier la commande d'un devis"],
  CSTMREQINV: ['Invoice without a stock request', 'فاتورة بلا طلب بضاعة', 'Facture sans demande de stock'],
  CSREJECT: ['Reject a stock request', 'رفض طلب بضاعة', 'Refuser une demande de stock'],

  // Credit and money
  EXDCUSTCREDIT: ["Exceed the customer's credit", 'تجاوز ائتمان العميل', 'Dépasser le crédit du client'],
  EXDOUTSTANDINV: ['One more open invoice', 'فاتورة مستحقة إضافية', 'Une facture ouverte de plus'],
  LISTCUSTOVERDUE: ['Sell despite overdue invoices', 'البيع رغم فواتير متأخرة', 'Vendre malgré des retards'],
  ALLOWDELCSHINV: ['Pay a cash invoice later', 'تأجيل دفع فاتورة نقدية', 'Payer le comptant plus tard'],
  ALLOWEXDMAXPAY: ['More unpaid invoices', 'فواتير غير مدفوعة أكثر', "Plus d'impayés"],
  EXDSALESMANCRD: ["Exceed the salesman's credit", 'تجاوز ائتمان المندوب', 'Dépasser le crédit du vendeur'],
  EXDSALESMANCCRD: ['Exceed the total credit', 'تجاوز الائتمان الشامل', 'Dépasser le crédit global'],
  EXDMAXCSTMRALL: ['Exceed the allowance', 'تجاوز السماح', 'Dépasser le geste commercial'],
  NEGLECTSETTELE: ['Carry more cash', 'حمل نقد أكثر', "Garder plus d'espèces"],
  EXDMAXCCLMT: ['Carry more card payments', 'دفعات بطاقات أكثر', 'Garder plus de paiements carte'],
  EXDMAXWTLMT: ['Carry more transfers', 'حوالات أكثر', 'Garder plus de virements'],
  CHNCRNCYRAT: ['Change an exchange rate', 'تغيير سعر صرف', 'Changer un taux de change'],
  ALLWCASHCOL: ['Hand in money', 'تسليم النقد للشركة', "Remettre l'argent"],
  SKIPOTPMOBILE: ['Pay without a phone code', 'الدفع بلا رمز الهاتف', 'Payer sans code par téléphone'],
  ADDANDEDITSPAN: ['Change a payment terminal', 'تعديل جهاز دفع', 'Modifier un terminal de paiement'],
  OPENORCLOSED: ['Open the day again', 'إعادة فتح اليوم', 'Rouvrir la journée'],

  // Returns
  EditItemStatus: ['Returned goods in this state', 'مرتجع بهذه الحالة', 'Retour dans cet état'],
  ALLOWSALESRTN: ['Return without an invoice', 'مرتجع بلا فاتورة', 'Retour sans facture'],
  RETURNEDITRTV: ['Change a requested return', 'تعديل مرتجع مطلوب', 'Modifier un retour demandé'],
  RTVRETURN: ['Return without a request', 'مرتجع بلا طلب', 'Retour sans demande'],
  RTVREJECT: ['Reject a return request', 'رفض طلب إرجاع', 'Refuser une demande de retour'],
  ALLREJRRUPONPIK: ['Refuse goods to fetch', 'رفض بضاعة للاستلام', 'Refuser une reprise'],
  RTVREASON: ['Return to the vendor', 'إرجاع إلى المورد', 'Retour au fournisseur'],
  ReturnRequest: ['Return request', 'طلب إرجاع', 'Demande de retour'],
  EXDRETVADTIM: ['A return after its time', 'مرتجع بعد المهلة', 'Un retour hors délai'],
  EXDMAXSTOCKVAL: ['More value in the van', 'قيمة أكبر في الشاحنة', 'Plus de valeur à bord'],
  ALLWVOIDINVITMS: ['Empty the invoice', 'تفريغ الفاتورة', 'Vider la facture'],
  ALLWVOIDRTNITMS: ['Empty the return', 'تفريغ المرتجع', 'Vider le retour'],
  ALLOWCNRequest: ['Request a credit note', 'طلب إشعار دائن', 'Demander un avoir'],
  ALLOWDrctCNRst: ['Credit note without an invoice', 'إشعار دائن بلا فاتورة', 'Avoir sans facture'],

  // The van's stock
  ALLOWUNLOADING: ['Unload outside the company', 'التفريغ خارج الشركة', "Décharger hors de l'entreprise"],
  UNLOADEXMINLQTY: ['Unload below the minimum load', 'تفريغ دون الحد الأدنى للحمولة', 'Décharger sous la charge minimale'],
  UNLOADREQSTVOU: ['Confirm an unload request', 'تأكيد طلب تفريغ', 'Confirmer un déchargement'],
  EXDMAXVANSIZE: ['Load more than the van holds', 'حمولة فوق سعة الشاحنة', 'Charger au-delà de la capacité'],
  VIMAXPNDSTKAUTO: ['More stock on the way', 'مخزون أكثر قيد الانتظار', 'Plus de stock en attente'],
  ALLWCHANGEDATE: ['Change the loading date', 'تغيير تاريخ التحميل', 'Changer la date de chargement'],
  ALLWITEMXCHANGE: ['Exchange goods between vans', 'تبادل بضاعة بين الشاحنات', 'Échanger entre véhicules'],
  ALLOWAUTOADJ: ['Adjust the stock', 'تسوية المخزون', 'Ajuster le stock'],

  // In the shop
  ALLOWSHEVING: ['Check places on the shelf here', 'فحص المواضع على الرفوف هنا', 'Relever les places en rayon ici'],
  BREAKETRLOC: ['Enter a location unscanned', 'دخول موقع بلا مسح', 'Entrer sans scanner'],
  BREAKTRKLOC: ['Leave a location unchecked', 'ترك موقع بلا فحص', 'Laisser un emplacement'],
  BREAKLOCPERCENT: ['Counts that differ', 'فرق في الكميات', 'Des comptages différents'],
  BREAKROTATION: ['Rotate goods here', 'تدوير البضاعة هنا', 'Faire tourner les produits ici'],
  ACTIVATELOCTN: ['Switch a location on or off', 'تفعيل موقع أو إيقافه', 'Activer un emplacement ou non'],
  ACNoSharing: ['Leave shares unmeasured', 'ترك الحصص بلا قياس', 'Ne pas mesurer les parts'],
  LOCATIONNOITM: ['Locations without items', 'مواقع بلا أصناف', 'Emplacements sans articles'],
  ALLOWFIXCHK: ['Check fixtures here', 'فحص التجهيزات هنا', 'Contrôler les équipements ici'],
  DELETEFIXITEM: ['Remove a fixture', 'حذف تجهيز', 'Retirer un équipement'],
  ALLWMAKEFIXREQ: ['Request a fixture', 'طلب تجهيز', 'Demander un équipement'],
  ALLWADDFOILTEC: ['Add a technician', 'إضافة فني', 'Ajouter un technicien'],

  // The end of the day
  SYNCVIOLATION: ['Skip a synchronisation', 'تخطي مزامنة', 'Sauter une synchronisation'],
  EODWITHDNVOU: ['End the day with delivery notes', 'إنهاء اليوم مع سندات تسليم', 'Finir avec des bons de livraison'],
  BRKENDDAYSTOCK: ['End the day without stocktaking', 'إنهاء اليوم بلا جرد', 'Finir sans inventaire'],
  EODWTHREJVOU: ['End the day with rejected invoices', 'إنهاء اليوم مع فواتير مرفوضة', 'Finir avec des factures rejetées'],
  ALLWKEEPVOUEOD: ['Keep held invoices overnight', 'إبقاء فواتير معلقة لليوم التالي', 'Garder des factures en attente'],

  // Added later
  AllowLoyaltyReg: ['Join a loyalty programme', 'الانضمام إلى برنامج ولاء', 'Rejoindre un programme de fidélité'],
  HHNoteAddUpdate: ["Change a customer's notes", 'تعديل ملاحظات العميل', 'Modifier les notes du client'],
  ALLOWRETURN: ['Return from a blocked customer', 'مرتجع من عميل موقوف', "Retour d'un client bloqué"],
  XSTOCKREQ: ['Cancel a stock request', 'إلغاء طلب بضاعة', 'Annuler une demande de stock'],
  STOCKTAKING: ['Stocktaking', 'جرد الشاحنة', 'Inventaire'],
  XSTOCKTAKING: ['Cancel a stocktaking', 'إلغاء جرد', 'Annuler un inventaire'],
  XSTOCKADJUST: ['Cancel a stock adjustment', 'إلغاء تسوية مخزون', 'Annuler un ajustement de stock'],
  XORDER: ['Cancel an order', 'إلغاء طلبية', 'Annuler une commande'],
  XFREEORDER: ['Cancel a free order', 'إلغاء طلبية مجانية', 'Annuler une commande gratuite'],
  XRECEIPT: ['Cancel a receipt', 'إلغاء سند قبض', 'Annuler un reçu'],
  XCASHINV: ['Cancel a cash invoice', 'إلغاء فاتورة نقدية', 'Annuler une facture au comptant'],
  XCREDITINV: ['Cancel a credit invoice', 'إلغاء فاتورة آجلة', 'Annuler une facture à crédit'],
  XFREEINV: ['Cancel a free invoice', 'إلغاء فاتورة مجانية', 'Annuler une facture gratuite'],
  XRETURN: ['Cancel a return', 'إلغاء مرتجع', 'Annuler un retour'],
  XRETRNREQST: ['Cancel a return request', 'إلغاء طلب إرجاع', 'Annuler une demande de retour'],
  XADVANCENOTE: ['Cancel an advance payment', 'إلغاء دفعة مقدمة', 'Annuler un acompte'],
  XPRICEQUO: ['Cancel a price quotation', 'إلغاء عرض سعر', 'Annuler un devis'],
  XPOD: ['Cancel a proof of delivery', 'إلغاء إثبات تسليم', 'Annuler une preuve de livraison'],
  XRTV: ['Cancel a return to vendor', 'إلغاء إرجاع للمورد', 'Annuler un retour au fournisseur'],
  CREDITNOTEREQ: ['Cancel a credit note request', 'إلغاء طلب إشعار دائن', "Annuler une demande d'avoir"],
  ALLOWPRICING: ['Check prices here', 'فحص الأسعار هنا', 'Relever les prix ici'],
  StockDeviation: ['Load more than usual', 'تحميل أكثر من المعتاد', "Charger plus que d'habitude"],
} satisfies Record<string, Names>;
/**
 * The codes themselves and not just any text: `satisfies` checks that each operation has its three
 * names but keeps the literal keys, where a type annotation with Record<string, Names> would widen
 * them to string. A misspelled code in `numbers`, `reasons`, `cardAllows` or a demo request
 * therefore fails the type check, and a new line in `operations` is enough to make its code known
 * everywhere.
 */
export type OperationCode = keyof typeof operations;
/**
 * The same type under a shorter name for use in here; approvalRequests.ts takes the exported one.
 */
type Code = OperationCode;

/** The app knows these by their numbers. */
const numbers: Partial<Record<Code, number>> = {
  ALLOWSALES: 2,
  EXDCUSTCREDIT: 11,
  ENDJRNYUNVISIT: 19,
  EditItemStatus: 26,
  UNLOADEXMINLQTY: 49,
  CHNGITMDISCOUNT: 70,
  ALLWVOIDINVITMS: 237,
  ALLWVOIDRTNITMS: 238,
  ALLWITEMXCHANGE: 243,
  EDITORDDELV: 266,
  ALLOWUNLOADING: 273,
  LISTCUSTOVERDUE: 276,
  EXCMINQTYORDQTY: 283,
};
/**
 * Object.keys gives text keys in the order in which they are written, and `numberOf` turns that
 * place into a number. This is why new operations go to the end: a line put in the middle would
 * move every later code by one, and with it the numbers, keys and reason IDs of all that have no
 * fixed number. The cast is needed because Object.keys is typed as plain strings.
 */
const codes = Object.keys(operations) as Code[];
/**
 * A fixed number wins; otherwise it is 300 plus the place in the list, so ChangePlan is 300 and
 * BRKGPS 301. Codes with a fixed number still take up a place: ENDJRNYUNVISIT is fifth but has 19,
 * so 304 stays unused and VSTSTANDBYCUS is 305. The fixed numbers have to be unique and stay below
 * 300, or they could meet a counted one. Each table below links its rows to an operation by this
 * number, so none of them should work it out in another way.
 */
const numberOf = (code: Code): number => numbers[code] ?? 300 + codes.indexOf(code);

/** As a device knows it, with the key that names it in codes. */
export const operationOf = (code: Code) => ({
  ACTransID: numberOf(code),
  ACTransCode: code,
  TransACKey: numberOf(code) + 20,
  IsHaveReasons: code in reasons || code === 'ENDJRNYUNVISIT' ? (1 as const) : (0 as const),
  HHActionID: 1,
  ...inLan('ACTransDesc', operations[code]),
});

/** Why a document is cancelled. */
const MISTAKE: Names = ['Entered by mistake', 'أُدخل بالخطأ', 'Saisi par erreur'];
/**
 * Shared by the documents that a customer can turn down, such as orders, invoices and quotations,
 * and second in each of their lists. The place in the list is the last digit of the reason's ID,
 * so putting another reason before it gives it a new ID. The shared texts have to stand above
 * `reasons`, which reads them while the module loads; below it, loading would end in a
 * ReferenceError.
 */
const REFUSED: Names = ['The customer does not want it', 'لا يريده العميل', "Le client n'en veut pas"];
/**
 * Last in each list that has it, but not always at the same place: third for orders and invoices,
 * second for receipts and returns. The same words thus get a different ID for each operation, and
 * a reason can be found only together with its operation.
 */
const WRONG_CUSTOMER: Names = ['For another customer', 'لعميل آخر', 'Pour un autre client'];
/**
 * For receipts and advance payments, where it stands first in place of MISTAKE. `reasonsOf` gives
 * the English text, so a change to the first name changes what a demo device would send as its
 * reason.
 */
const WRONG_AMOUNT: Names = ['A wrong amount', 'مبلغ خاطئ', 'Un montant erroné'];

// biome-ignore format: a line for each reason
const reasons: Partial<Record<Code, Names[]>> = {
  BRKGPS: [
    ['The shop has moved', 'انتقل المتجر', 'Le magasin a déménagé'],
    ['The position of the shop is wrong', 'موقع المتجر المسجل خاطئ', 'La position enregistrée est fausse'],
    ['No position inside the building', 'لا إشارة موقع داخل المبنى', "Pas de position dans l'immeuble"],
  ],
  XSTOCKREQ: [
    ['Not needed any more', 'لم تعد هناك حاجة إليه', "Il n'est plus nécessaire"],
    ['Entered by mistake', 'أُدخل بالخطأ', 'Saisi par erreur'],
  ],
  STOCKTAKING: [
    ['Count at the end of the day', 'جرد نهاية اليوم', 'Comptage de fin de journée'],
    ['The van changes hands', 'تسليم الشاحنة', 'Le véhicule change de mains'],
    ['A check by the company', 'تفتيش من الشركة', "Contrôle de l'entreprise"],
  ],
  XSTOCKTAKING: [
    ['Counted wrongly', 'خطأ في العدّ', 'Erreur de comptage'],
    ['Entered by mistake', 'أُدخل بالخطأ', 'Saisi par erreur'],
  ],
  XORDER: [MISTAKE, REFUSED, WRONG_CUSTOMER],
  XFREEORDER: [MISTAKE, REFUSED, WRONG_CUSTOMER],
  XRECEIPT: [WRONG_AMOUNT, WRONG_CUSTOMER],
  XCASHINV: [MISTAKE, REFUSED, WRONG_CUSTOMER],
  XCREDITINV: [MISTAKE, REFUSED, WRONG_CUSTOMER],
  XFREEINV: [MISTAKE, REFUSED, WRONG_CUSTOMER],
  XRETURN: [MISTAKE, WRONG_CUSTOMER],
  XRETRNREQST: [MISTAKE, WRONG_CUSTOMER],
  XADVANCENOTE: [WRONG_AMOUNT, WRONG_CUSTOMER],
  XPRICEQUO: [MISTAKE, REFUSED],
  XPOD: [MISTAKE, WRONG_CUSTOMER],
  XRTV: [MISTAKE, REFUSED],
  CREDITNOTEREQ: [MISTAKE, REFUSED],
  CHNGITMPRICE: [
    ['A competitor is cheaper', 'سعر المنافس أقل', 'Un concurrent est moins cher'],
    ['Promised to the customer', 'وعد سابق للعميل', 'Promis au client'],
    ['Close to its expiry date', 'قريب من انتهاء الصلاحية', 'Proche de la date limite'],
  ],
  RTVREASON: [
    ['Expired', 'منتهي الصلاحية', 'Périmé'],
    ['Damaged', 'تالف', 'Endommagé'],
    ['Not selling', 'لا يُباع', 'Ne se vend pas'],
  ],
  ReturnRequest: [
    ['Too much in stock', 'مخزون زائد', 'Trop de stock'],
    ['Damaged on arrival', 'وصل تالفًا', "Endommagé à l'arrivée"],
  ],
  ALLOWCNRequest: [
    ['Wrong price on the invoice', 'سعر خاطئ في الفاتورة', 'Prix erroné sur la facture'],
    ['Goods not delivered', 'بضاعة لم تُسلّم', 'Marchandise non livrée'],
  ],
  LOCATIONNOITM: [
    ['Nothing in stock', 'لا يوجد مخزون', 'Rien en stock'],
    ['Used by a competitor', 'يشغله منافس', 'Occupé par un concurrent'],
  ],
  SYNCVIOLATION: [
    ['No network on the road', 'لا توجد شبكة على الطريق', 'Pas de réseau sur la route'],
    ['The customer is waiting', 'العميل ينتظر', 'Le client attend'],
  ],
};

/** In the language that devices send them in. */
export const reasonsOf = (code: Code): string[] => (reasons[code] ?? []).map(([english]) => english);

/** Opens what is asked at a customer's door. */
export const practiceCard = '70010001';
/**
 * The ID links the card to its rows in bfrdACPrivileges, which read it from here, so both change
 * together. Its name is added only where the row is made. A second card needs an ID of its own and
 * its own list of operations, since `cardAllows` is written for this one alone.
 */
const CARD = { ACID: 1, ACBarcode: practiceCard };
/**
 * Each code becomes one row that joins the ID of the card to the number of the operation: BRKGPS
 * gives 301, CHNGITMPRICE 316 and BONUSQTY 325. There is no row that forbids anything; an
 * operation that is not in this list simply has none for the card. The order does not matter here,
 * unlike in `operations`.
 */
const cardAllows: Code[] = ['BRKGPS', 'BRKVISITSEQ', 'EXDMAXVISITS', 'CHNGITMPRICE', 'BONUSQTY'];

/** Scrambles the codes. Every device has it in its settings. */
export const codeKeys = {
  alphabet: '5830729416',
  key: 7,
  lengths: { owner: 4, trans: 3, challenge: 4, user: 3 },
};

/**
 * Every role gets the settings, the operations, their reasons and the card; only a supervisor gets
 * the rest. `setting` derives the type from the value, so the alphabet has to stay a string to go
 * out as text, while the key and the lengths go out as int. A reason's ID is ten times the number
 * of its operation plus its place: those of BRKGPS are 3010, 3011 and 3012. That leaves room for
 * ten reasons, since an eleventh would get 3020, the first ID of BRKVISITSEQ. The discount
 * parameter has no limits, as columns that may be empty can be left out.
 */
export default demo(({ role }) => [
  rows(bfrdSetting, [
    setting('ACEncryptKeyGroup', codeKeys.alphabet),
    setting('ACEncryptKeyValue', codeKeys.key),
    setting('ACOwnerLength', codeKeys.lengths.owner),
    setting('ACTransLength', codeKeys.lengths.trans),
    setting('ACRandLength', codeKeys.lengths.challenge),
    setting('ACUserLength', codeKeys.lengths.user),
    setting('AllowSendACCodeRequest', 1),
    setting('HHEntryReasonsMode', 2),
    setting('MustSelectAccessCardReason', 1),
  ]),
  rows(bfrdACTransaction, codes.map(operationOf)),
  rows(
    bfrdReasonUseAC,
    (Object.entries(reasons) as [Code, Names[]][]).flatMap(([code, list]) =>
      list.map((names, index) => ({
        ReasonUseACID: numberOf(code) * 10 + index,
        ACTransID: numberOf(code),
        ...inLan('ReasonUseACDesc', names),
      })),
    ),
  ),
  rows(bfrdAccessCard, [
    { ...CARD, ...inLan('ACDesc', ['Card of the branch', 'بطاقة الفرع', "Carte de l'agence"]) },
  ]),
  rows(
    bfrdACPrivileges,
    cardAllows.map((code) => ({ ACID: CARD.ACID, ACTransID: numberOf(code) })),
  ),
  // The keys of her salesmen are on no other device.
  ...(role === 'supervisor'
    ? [
        rows(
          bfrdSupervisorOwners,
          [...team, staff.nadia].map((owner) => ({
            SupervisorOwnerID: owner.OwnerID,
            SupervisorOwnerACKey: owner.OwnerID,
            ...inLan('SupervisorOwnerDesc', nameOf(owner)),
          })),
        ),
        rows(bfrdDynamicACPrivileges, [{ ACTransID: numberOf('ADDANDEDITSPAN'), AllowTransaction: 0 }]),
        rows(bfrdACParameter, [
          {
            ACParamID: 1,
            ACTransID: numberOf('EXDCUSTCREDIT'),
            ACParameterCode: 'CustomerCredit',
            ACParameterType: 'decimal',
            ACParameterOnline: 0,
            ACParameterMinVal: 1,
            ACParameterMaxVal: 50_000,
            ...inLan('ACParameterDesc', ['Credit up to', 'الائتمان حتى', "Crédit jusqu'à"]),
          },
          {
            ACParamID: 2,
            ACTransID: numberOf('CHNGITMDISCOUNT'),
            ACParameterCode: 'ItemDiscount',
            ACParameterType: 'decimal',
            ACParameterOnline: 1,
            ...inLan('ACParameterDesc', ['Discount up to', 'الخصم حتى', "Remise jusqu'à"]),
          },
        ]),
      ]
    : []),
]);
