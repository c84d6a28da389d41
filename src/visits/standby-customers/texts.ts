/*
 * Holds the words of the screen in English, Arabic and French, in that order in each entry. There
 * are two groups: messages registered under a global name, and texts that the controller and the
 * view import. A new entry needs its three languages in the same order.
 */
import { messages, texts } from '../../base/translations.ts';

// Other code finds these by their name as a plain string: the controller passes `standbyRefused`
// and `standbyNotThere`, and asks for approval with `VSTSTANDBYCUS`. A renamed key must be renamed
// there too.
messages({
  VSTSTANDBYCUS: [
    "Visits to colleagues' customers need an approval",
    'زيارة عملاء الزملاء تحتاج إلى موافقة',
    'Visiter les clients des collègues demande une autorisation',
  ],
  standbyRefused: [
    'The company does not hand over these customers',
    'لا تسلّم الشركة هؤلاء العملاء',
    "L'entreprise ne confie pas ces clients",
  ],
  standbyNotThere: ['The customer has not arrived', 'لم يصل العميل إلى جهازك', "Le client n'est pas arrivé"],
  'standbyNotThere.more': [
    'The company has added him, but did not send him yet. Try again in a moment.',
    'أضافته الشركة لكنها لم ترسله بعد. حاول مرة أخرى بعد قليل.',
    "L'entreprise l'a ajouté mais pas encore envoyé. Réessayez dans un instant.",
  ],
});

/**
 * `fetchAgain` and `refresh` agree in English but not in Arabic, where "them" differs for people
 * and for areas, so they cannot be merged. The `{0}` takes the name of the area.
 */
export default texts({
  title: ["Colleagues' customers", 'عملاء الزملاء', 'Clients des collègues'],
  selectArea: ['Areas', 'المناطق', 'Secteurs'],
  salesman: ['Whose customers?', 'عملاء من؟', 'Les clients de qui ?'],
  choose: ['Choose', 'اختر', 'Choisir'],
  TodayRoute: ['All', 'الكل', 'Tous'],
  Area: ['By area', 'حسب المنطقة', 'Par secteur'],
  areas: ['Areas', 'المناطق', 'Secteurs'],
  withoutArea: ['Remove {0}', 'إزالة {0}', 'Retirer {0}'],
  map: ['Map', 'خريطة', 'Carte'],
  where: ['Where he is', 'موقعه', 'Où il est'],

  fetch: ['Get the customers', 'جلب العملاء', 'Charger les clients'],
  fetchAgain: ['Get them again', 'جلبهم من جديد', 'Recharger'],
  chooseAreas: ['Choose areas', 'اختيار المناطق', 'Choisir des secteurs'],
  refresh: ['Get them again', 'جلبها من جديد', 'Recharger'],
  done: ['Done', 'تم', 'Terminer'],

  stepSalesman: ['Choose a colleague', 'اختر زميلًا', 'Choisissez un collègue'],
  stepSalesmanHint: [
    'You visit his customers in his place.',
    'ستزور عملاءه نيابة عنه.',
    'Vous visitez ses clients à sa place.',
  ],
  stepFetch: [
    'His customers come from the company',
    'يأتي عملاؤه من الشركة',
    "Ses clients viennent de l'entreprise",
  ],
  stepFetchHint: ['That needs a network.', 'يتطلب ذلك اتصالًا بالشبكة.', 'Il faut du réseau.'],
  stepAreas: ['In which areas?', 'في أي مناطق؟', 'Dans quels secteurs ?'],
  nobody: ['No customers', 'لا يوجد عملاء', 'Aucun client'],
});
