/**
 * All the checks of survey supervisors, a row each. The company knows them by their numbers, and its menu by the codes of their screens. A
 * screen that asks one of them extends `CheckController`, which takes title, question and answers from here.
 */
import type { Translations } from '../../base/translations.ts';
import type { Opening } from './openings.ts';

/** The kinds of work that results belong to, and that a day can be planned for. */
export const SurveyKind = { none: 0, area: 1, accompanying: 2, training: 3, vans: 4 } as const;

/** Whom or what a result is about. Categories of items follow the items, with the number of their level added. */
export const Entity = { none: 0, salesman: 1, item: 3 } as const;

/**
 * One row of the table. The first four fields are required, because `recordResults` and
 * `foundToday` work with number, kind and entity alone. The others may be left out: `VanAuditCash`
 * has none of them and only gives a name and a number to a stored figure. The `satisfies` at the
 * end of the table holds each row against this type, so a row without its `place` does not
 * compile.
 */
export interface RecordType {
  /**
   * Saved with each result as `SurveyRecordTypeID`, and the only thing there that tells which
   * check it was. It has to be unique, since `recordNamed` stops at the first match, and must stay
   * as it is once results are stored: if 2005 became another number, `foundToday` would pass over
   * the rows saved with 2005.
   */
  id: number;
  /** Where its mark stands in the setting `FinishTask`. */
  place: number;
  /**
   * Saved as `SurveyTypeID`. `recordResults` looks among the stored results of the same day and
   * kind, and takes over the `SurveyProcessID` of the first one. It also decides in `isBatched`
   * whether an earlier answer can be corrected: not at all for `none`, by `VanAuditMode` for
   * `vans`, and by `SVPictureMode` for pictures of the other kinds.
   */
  survey: (typeof SurveyKind)[keyof typeof SurveyKind];
  /**
   * Tells what the `MainEntityValue` of a result is the number of, and is saved beside it as
   * `MainEntityID`. With `mayBeCategory` the level is added on saving: items are 3, so categories
   * of level 2 are saved as 5. For `salesman`, `foundToday` leaves the visited customer out of
   * account.
   */
  entity: (typeof Entity)[keyof typeof Entity];
  /** It is about categories in place of items, where the company says so (`DistributionItemCategoryLevel`). */
  mayBeCategory?: true;
  /** The screen that asks it, and the option that this is opened with. Together they are its code in the menu. */
  screen?: string;
  /**
   * Has to be unique in the whole table and not just within one screen, because `recordWith`
   * compares the option alone and takes the first row that has it. It need not be the name of the
   * row: `InvVald` opens `FieldLastInvoice`. A row without an option, such as `ClockIn`, is not
   * found that way.
   */
  option?: string;
  /** What must be in order before it is asked. */
  opening?: Opening;
  /**
   * English, Arabic and French, in this order, as in all texts of the table. Rows that only name a
   * stored figure or picture have no title, nor have the clockings.
   */
  title?: Translations;
  /**
   * Does not depend on the answers. `PreFieldSalesmanLeft` has a question and no answers,
   * `FieldVisitRemark` a question with an empty list, and `VanAudit` has a title but no question.
   */
  question?: Translations;
  /** The answers to choose from. Their numbers are 1, 2, 3 … */
  answers?: readonly Translations[];
  /** None of its answers is a yes or a no. */
  isState?: true;
  /** Pictures can be taken with the answer. They are results of this name. */
  pictures?: 'FieldDisplayLocationImage';
}

/**
 * Shared by the checks before the team leaves, in a shop and beside a salesman. The order is part
 * of the meaning: yes is answer 1 and no is answer 2, so turning them round would give the
 * opposite sense to results that are already stored.
 */
const yesOrNo = [
  ['Yes', 'نعم', 'Oui'],
  ['No', 'لا', 'Non'],
] as const;

/**
 * For the steps of the day itself. The screen is not in here, because `StartJourney` has none.
 * With the kind `none`, `recordResults` would add a row for each result and never correct an
 * earlier one.
 */
const clocking = { survey: SurveyKind.none, entity: Entity.none } as const;
/**
 * For the audit and its figures, each about one salesman, whose number goes into
 * `MainEntityValue`. Two salesmen therefore never correct each other's figures, while a second
 * figure for the same salesman can replace the first, as long as that waits for the upload and
 * `VanAuditMode` is not 2. There is no screen here: only `VanAudit` adds one, and the figures stay
 * out of reach of the menu.
 */
const figure = { survey: SurveyKind.vans, entity: Entity.salesman } as const;
/**
 * The rows that use this share one screen, so their `option` is what tells them apart in the menu.
 * Each brings answers of its own. They are of the same kind as the audits, and so `VanAuditMode`
 * governs them too: with 2, a second answer on the same day is added in a new batch and corrects
 * nothing.
 */
const maintenance = {
  survey: SurveyKind.vans,
  entity: Entity.salesman,
  screen: 'survey-vanmaintenance',
  opening: 'vanMaintenance',
} as const;
/**
 * Has no `opening`, and its kind is `none`: a second answer on the same day is added as a new row.
 * `foundToday` still gives one answer for each question, because rows come in the order of saving
 * and the later one takes the place of the earlier. `PreFieldSalesmanLeft` does not start from
 * this, as it would inherit the yes and no along with the wrong screen and entity.
 */
const preField = {
  survey: SurveyKind.none,
  entity: Entity.none,
  screen: 'survey-qusyesno',
  answers: yesOrNo,
} as const;
/**
 * What a row writes after spreading this wins, and several rows count on that. `FieldItemExist`
 * changes entity and screen but keeps yes and no, and `FieldVisitRemark` empties the answers.
 * `FieldItemExpiry` has to write `opening: undefined`, since leaving the line out would keep
 * 'field'. The two rows for pictures do not spread it, because they are not asked and need neither
 * screen nor answers.
 */
const field = {
  survey: SurveyKind.area,
  entity: Entity.none,
  screen: 'survey-qusyesno',
  opening: 'field',
  answers: yesOrNo,
} as const;
/**
 * Differs from `field` in kind and opening. Because of the kind, these results do not take over
 * process or batch of shop checks made on the same day. With the entity `none` the value is 0
 * unless a result brings one, so an answer that still waits for the upload is corrected by the
 * next one to the same question at the same customer.
 */
const accompany = {
  survey: SurveyKind.accompanying,
  entity: Entity.none,
  screen: 'survey-qusyesno',
  opening: 'accompany',
  answers: yesOrNo,
} as const;

/**
 * Each row spreads its base first and then adds its own fields, which only override the base in
 * that order. The places run from 0 to 40 without a gap and not quite in the order of the rows:
 * `ClockOut` has 2 and `StartJourney` 1. They are positions in a setting, so a new row takes 41;
 * moving the others up would give them each other's marks. `as const` with `satisfies` checks the
 * rows and still keeps their names, where a plain annotation would turn the keys into any string.
 */
const types = {
  // The day -------------------------------------------------------------------------------------------------------------

  ClockIn: { ...clocking, id: 5000, place: 0, screen: 'survey-clockin' },
  ClockOut: { ...clocking, id: 5001, place: 2, screen: 'survey-clockout' },
  /** Has no results: the log tells of it. */
  StartJourney: { ...clocking, id: 6000, place: 1 },

  // Before the team leaves ----------------------------------------------------------------------------------------------

  PreFieldSynchDone: {
    ...preField,
    id: 1001,
    place: 3,
    option: 'PreFieldSynchDone',
    title: ['Phones are up to date', 'الأجهزة محدّثة', 'Téléphones à jour'],
    question: [
      'Have all salesmen synchronised their phones today?',
      'هل زامن جميع المندوبين أجهزتهم اليوم؟',
      "Tous les vendeurs ont-ils synchronisé leur téléphone aujourd'hui ?",
    ],
  },
  PreFieldReadingReport: {
    ...preField,
    id: 1002,
    place: 4,
    option: 'PreFieldReadingReport',
    title: ['Reports are read', 'قراءة التقارير', 'Rapports lus'],
    question: [
      "Have you read yesterday's reports of your team?",
      'هل قرأت تقارير فريقك ليوم أمس؟',
      "Avez-vous lu les rapports d'hier de votre équipe ?",
    ],
  },
  PreFieldUniform: {
    ...preField,
    id: 1003,
    place: 5,
    option: 'PreFieldUniform',
    title: ['Uniforms', 'الزي الموحد', 'Tenues'],
    question: [
      'Do all salesmen wear a clean uniform?',
      'هل يرتدي جميع المندوبين زيًا موحدًا نظيفًا؟',
      'Tous les vendeurs portent-ils une tenue propre ?',
    ],
  },
  PreFieldTeamDiscuss: {
    ...preField,
    id: 1004,
    place: 6,
    option: 'PreFieldTeamDiscuss',
    title: ['Talk with the team', 'اجتماع الفريق', "Point avec l'équipe"],
    question: [
      "Have you talked with the team about today's goals?",
      'هل ناقشت أهداف اليوم مع الفريق؟',
      "Avez-vous parlé des objectifs du jour avec l'équipe ?",
    ],
  },
  PreFieldCashPayment: {
    ...preField,
    id: 1005,
    place: 7,
    option: 'PreFieldCashPayment',
    title: ['Cash is handed in', 'تسليم النقد', 'Espèces remises'],
    question: [
      "Have all salesmen handed in yesterday's cash?",
      'هل سلّم جميع المندوبين نقد يوم أمس؟',
      "Tous les vendeurs ont-ils remis les espèces d'hier ?",
    ],
  },
  PreFieldLoading: {
    ...preField,
    id: 1006,
    place: 8,
    option: 'PreFieldLoading',
    title: ['Vans are loaded', 'تحميل الشاحنات', 'Véhicules chargés'],
    question: [
      'Are all vans loaded for today?',
      'هل تم تحميل جميع الشاحنات لهذا اليوم؟',
      'Tous les véhicules sont-ils chargés pour la journée ?',
    ],
  },
  PreFieldSalesmanLeft: {
    survey: SurveyKind.none,
    entity: Entity.salesman,
    id: 1007,
    place: 9,
    screen: 'survey-qusselectsalesman',
    title: ['Salesmen have left', 'انطلاق المندوبين', 'Départ des vendeurs'],
    question: [
      'Which salesmen have left for their route?',
      'أي المندوبين انطلقوا إلى خط سيرهم؟',
      'Quels vendeurs sont partis en tournée ?',
    ],
  },

  // In a shop -----------------------------------------------------------------------------------------------------------

  FieldLastInvoice: {
    ...field,
    id: 2001,
    place: 10,
    option: 'InvVald',
    title: ['Last invoice', 'آخر فاتورة', 'Dernière facture'],
    question: [
      "Is the customer's last invoice correct?",
      'هل آخر فاتورة للعميل صحيحة؟',
      'La dernière facture du client est-elle exacte ?',
    ],
  },
  FieldLastCollection: {
    ...field,
    id: 2002,
    place: 11,
    option: 'CollVald',
    title: ['Last payment', 'آخر دفعة', 'Dernier paiement'],
    question: [
      "Is the customer's last payment correct?",
      'هل آخر دفعة من العميل صحيحة؟',
      'Le dernier paiement du client est-il exact ?',
    ],
  },
  FieldCreditBalance: {
    ...field,
    id: 2003,
    place: 12,
    option: 'Balance',
    title: ['Balance', 'الرصيد', 'Solde'],
    question: [
      'Does the customer agree with his balance?',
      'هل يوافق العميل على رصيده؟',
      "Le client est-il d'accord avec son solde ?",
    ],
  },
  FieldVisitedConsistently: {
    ...field,
    id: 2004,
    place: 13,
    option: 'VistConst',
    title: ['Regular visits', 'انتظام الزيارات', 'Visites régulières'],
    question: [
      'Does the salesman visit this customer regularly?',
      'هل يزور المندوب هذا العميل بانتظام؟',
      'Le vendeur visite-t-il ce client régulièrement ?',
    ],
  },
  FieldItemExist: {
    ...field,
    id: 2005,
    place: 14,
    entity: Entity.item,
    mayBeCategory: true,
    screen: 'survey-qusselectitem',
    option: 'Distribution',
    title: ['Our goods here', 'أصنافنا في المتجر', 'Nos articles ici'],
    question: [
      'Which of our items are in this shop, and how many?',
      'أي من أصنافنا موجودة في هذا المتجر، وبأي كمية؟',
      'Quels sont nos articles dans ce magasin, et combien ?',
    ],
  },
  FieldItemExpiry: {
    ...field,
    id: 2006,
    place: 15,
    entity: Entity.item,
    screen: 'survey-qusselectitemoption',
    option: 'Freshness',
    opening: undefined, // asked wherever she is
    title: ['Freshness', 'صلاحية البضاعة', 'Fraîcheur'],
    question: [
      'How fresh are our items in this shop?',
      'ما مدى صلاحية أصنافنا في هذا المتجر؟',
      'Nos articles sont-ils frais dans ce magasin ?',
    ],
    answers: [
      ['Fresh', 'صالح', 'Frais'],
      ['Expires soon', 'قارب على الانتهاء', 'Expire bientôt'],
      ['Expired', 'منتهي الصلاحية', 'Périmé'],
      ['Damaged', 'تالف', 'Abîmé'],
    ],
  },
  FieldActivityImplement: {
    ...field,
    id: 2007,
    place: 16,
    option: 'ActImplement',
    title: ['Promotions are followed', 'تطبيق العروض', 'Promotions appliquées'],
    question: [
      'Are our promotions carried out in this shop?',
      'هل تُطبَّق عروضنا في هذا المتجر؟',
      'Nos promotions sont-elles appliquées dans ce magasin ?',
    ],
    answers: [
      ['Yes, all of them', 'نعم، جميعها', 'Oui, toutes'],
      ['Some of them', 'بعضها', 'Certaines'],
      ['None of them', 'لا شيء منها', 'Aucune'],
    ],
  },
  FieldDisplayLocation: {
    ...field,
    id: 2008,
    place: 17,
    option: 'DispStatus',
    isState: true,
    pictures: 'FieldDisplayLocationImage',
    title: ['Place of our goods', 'مكان عرض البضاعة', 'Emplacement des produits'],
    question: [
      'How well are our goods placed?',
      'كيف هو مكان عرض بضاعتنا؟',
      'Comment nos produits sont-ils placés ?',
    ],
    answers: [
      ['Seen at once', 'ظاهر من أول نظرة', "Visibles d'emblée"],
      ['Among the others', 'بين المنتجات الأخرى', 'Parmi les autres'],
      ['Hard to find', 'يصعب إيجاده', 'Difficiles à trouver'],
      ['Not on display', 'غير معروض', 'Pas exposés'],
    ],
  },
  /** A picture of the answer before. */
  FieldDisplayLocationImage: { survey: SurveyKind.area, entity: Entity.none, id: 2009, place: 18 },
  FieldCompetitorActivity: {
    ...field,
    id: 2010,
    place: 19,
    option: 'CompActivity',
    title: ['Competitors', 'المنافسون', 'Concurrents'],
    question: [
      'Do competitors have a promotion here?',
      'هل لدى المنافسين عروض هنا؟',
      'Les concurrents ont-ils une promotion ici ?',
    ],
  },
  FieldBarcodeStatus: {
    ...field,
    id: 2011,
    place: 20,
    option: 'BrcStatus',
    isState: true,
    title: ["The customer's barcode", 'باركود العميل', 'Code-barres du client'],
    question: [
      "In which state is the customer's barcode?",
      'ما حالة باركود العميل؟',
      'Dans quel état est le code-barres du client ?',
    ],
    answers: [
      ['Can be scanned', 'يمكن مسحه', 'Lisible'],
      ['Damaged', 'تالف', 'Abîmé'],
      ['Missing', 'غير موجود', 'Absent'],
    ],
  },
  FieldVisitRemark: {
    ...field,
    id: 2012,
    place: 21,
    option: 'VisitRemark',
    answers: [],
    title: ['Remark', 'ملاحظة الزيارة', 'Remarque'],
    question: [
      'What else should the company know of this customer?',
      'ماذا يجب أن تعرف الشركة أيضًا عن هذا العميل؟',
      "Que doit encore savoir l'entreprise sur ce client ?",
    ],
  },
  /** A picture of what was found of items. */
  FieldItemExistImage: {
    survey: SurveyKind.area,
    entity: Entity.item,
    mayBeCategory: true,
    id: 2013,
    place: 22,
  },

  // Beside a salesman ---------------------------------------------------------------------------------------------------

  AccompanyIntroduction: {
    ...accompany,
    id: 3001,
    place: 23,
    option: 'Greeting',
    title: ['Greeting', 'التحية والتعريف', 'Accueil'],
    question: [
      'Did he greet the customer and say why he came?',
      'هل حيّا العميل وأوضح سبب زيارته؟',
      'A-t-il salué le client et dit pourquoi il venait ?',
    ],
  },
  AccompanyStore: {
    ...accompany,
    id: 3002,
    place: 24,
    option: 'StoreCheck',
    title: ['Looks at the stock', 'فحص المخزون', 'Contrôle du stock'],
    question: [
      'Did he look at the stock of the shop first?',
      'هل فحص مخزون المتجر أولًا؟',
      "A-t-il d'abord regardé le stock du magasin ?",
    ],
  },
  AccompanyMerchandizing: {
    ...accompany,
    id: 3003,
    place: 25,
    option: 'DisplaySItems',
    title: ['Arranges the goods', 'ترتيب البضاعة', 'Mise en rayon'],
    question: [
      'Did he put our goods in order on the shelf?',
      'هل رتّب بضاعتنا على الرف؟',
      'A-t-il bien rangé nos produits en rayon ?',
    ],
  },
  AccompanySalesOrder: {
    ...accompany,
    id: 3004,
    place: 26,
    option: 'IdentifySales',
    title: ['Offers an order', 'عرض الطلبية', 'Proposition de commande'],
    question: [
      'Did he offer what the customer lacks?',
      'هل عرض على العميل ما ينقصه؟',
      'A-t-il proposé ce qui manque au client ?',
    ],
  },
  AccompanyInvoice: {
    ...accompany,
    id: 3005,
    place: 27,
    option: 'IssuInv',
    title: ['Makes the invoice', 'إصدار الفاتورة', 'Facturation'],
    question: [
      'Did he make the invoice in front of the customer?',
      'هل أصدر الفاتورة أمام العميل؟',
      'A-t-il fait la facture devant le client ?',
    ],
  },
  AccompanyCreditCollection: {
    ...accompany,
    id: 3006,
    place: 28,
    option: 'CrdtCollCheck',
    title: ['Collects what is due', 'تحصيل المستحقات', 'Encaissement'],
    question: [
      'Did he collect what the customer owes?',
      'هل حصّل المبالغ المستحقة على العميل؟',
      'A-t-il encaissé ce que doit le client ?',
    ],
  },

  // Vans ----------------------------------------------------------------------------------------------------------------

  /** Has no results of its own, but seven figures for each salesman. */
  VanAudit: {
    ...figure,
    id: 4000,
    place: 29,
    screen: 'survey-vanauditsalesman',
    opening: 'vanAudit',
    title: ['Audit the vans', 'تدقيق الشاحنات', 'Contrôler les véhicules'],
  },
  VanAuditCash: { ...figure, id: 4001, place: 30 },
  VanAuditUD: { ...figure, id: 4002, place: 31 },
  VanAuditStock: { ...figure, id: 4003, place: 32 },
  VanAuditPendingLoadInvoices: { ...figure, id: 4004, place: 33 },
  VanAuditOutstandingInvoice: { ...figure, id: 4005, place: 34 },
  VanAuditDamagedExpired: { ...figure, id: 4006, place: 35 },
  VanAuditCreditNotes: { ...figure, id: 4007, place: 36 },

  VanMaintenanceElectrical: {
    ...maintenance,
    id: 4101,
    place: 37,
    option: 'Electrical',
    title: ['Electrics', 'الكهرباء', 'Électricité'],
    question: [
      'Have you looked at lights, horn and battery?',
      'هل فحصت الأضواء والبوق والبطارية؟',
      'Avez-vous contrôlé les feux, le klaxon et la batterie ?',
    ],
    answers: [
      ['In order', 'سليمة', 'En ordre'],
      ['Needs a repair', 'تحتاج إلى إصلاح', 'À réparer'],
      ['Not safe', 'غير آمنة', 'Dangereux'],
    ],
  },
  VanMaintenanceMechanical: {
    ...maintenance,
    id: 4102,
    place: 38,
    option: 'Mechanical',
    title: ['Mechanics', 'الميكانيك', 'Mécanique'],
    question: [
      'Have you looked at engine, brakes and tyres?',
      'هل فحصت المحرك والفرامل والإطارات؟',
      'Avez-vous contrôlé le moteur, les freins et les pneus ?',
    ],
    answers: [
      ['In order', 'سليمة', 'En ordre'],
      ['Needs a repair', 'تحتاج إلى إصلاح', 'À réparer'],
      ['Not safe', 'غير آمنة', 'Dangereux'],
    ],
  },
  VanMaintenanceCleanliness: {
    ...maintenance,
    id: 4103,
    place: 39,
    option: 'Cleaning',
    title: ['Cleanliness', 'النظافة', 'Propreté'],
    question: [
      'Have you looked at the van, inside and outside?',
      'هل تفقدت الشاحنة من الداخل والخارج؟',
      "Avez-vous regardé le véhicule, à l'intérieur comme à l'extérieur ?",
    ],
    answers: [
      ['Clean', 'نظيفة', 'Propre'],
      ['Needs a wash', 'تحتاج إلى غسيل', 'À laver'],
      ['Unfit for food', 'لا تصلح للأغذية', 'Trop sale'],
    ],
  },
  VanMaintenanceOdometer: {
    ...maintenance,
    id: 4104,
    place: 40,
    option: 'OdometerReading',
    title: ['Odometer', 'عداد المسافة', 'Compteur'],
    question: [
      'Have you compared the odometer with what the salesman has noted?',
      'هل قارنت عداد المسافة بما سجّله المندوب؟',
      'Avez-vous comparé le compteur avec ce que le vendeur a noté ?',
    ],
    answers: [
      ['The same', 'مطابق', 'Identique'],
      ['Different', 'مختلف', 'Différent'],
      ['Does not work', 'لا يعمل', 'En panne'],
    ],
  },
} as const satisfies Record<string, RecordType>;

/**
 * Follows from the keys of the table, so a new row is a new name at once, and a misspelt one in a
 * `NewResult` or a call of `foundToday` does not compile. Names are not stored with results, which
 * carry the number; `recordNamed` leads back from that.
 */
export type RecordName = keyof typeof types;
/**
 * The same object under a wider type. In `types` a row has only the fields that are written in it,
 * so reading `option` of `ClockIn` would not compile; here it may be asked of any row and is
 * undefined. `Readonly` keeps rows from being replaced, not their fields from being changed, and
 * it does so at compile time only. A changed field would be seen by everyone who uses the table.
 */
export const recordTypes: Readonly<Record<RecordName, RecordType>> = types;

/**
 * `Object.entries` gives the keys back as plain strings, and the cast restores the names. It holds
 * because the keys of the object are just those of `RecordName`. The order is that of the table,
 * so the searches below find the upper one of two rows with the same number or option.
 */
const entries = Object.entries(recordTypes) as [RecordName, RecordType][];

/** The name that belongs to a number of the company service. */
export const recordNamed = (id: number): RecordName | undefined =>
  entries.find(([, type]) => type.id === id)?.[0];

/** The check that a screen asks when the menu opens it with this option. */
export const recordWith = (option: string | undefined): RecordName | undefined =>
  entries.find(([, type]) => option !== undefined && type.option === option)?.[0];

/**
 * `FieldLastInvoice` gives `survey-qusyesno.{option:'InvVald'}`, `ClockIn` just `survey-clockin`,
 * and `VanAuditCash`, which has no screen, undefined. The result is a key of `recordsInMenu`,
 * which is compared as a whole: a space or another kind of quote would already miss. Two rows with
 * the same code would leave only the later one in that map.
 */
export const menuCodeOf = ({ option, screen }: RecordType): string | undefined =>
  screen && option ? `${screen}.{option:'${option}'}` : screen;

/** By their codes in the menu. */
export const recordsInMenu: ReadonlyMap<string | undefined, RecordName> = new Map(
  entries.map(([name, type]) => [menuCodeOf(type), name]),
);
