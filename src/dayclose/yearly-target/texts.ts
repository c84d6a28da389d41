/*
 * Holds the wording of the yearly target screen, which the view and the screen's declaration read
 * by key.
 */
import { texts } from '../../base/translations.ts';

/**
 * Each entry gives English, Arabic and French in that order, so a new one must keep it. The {0} in
 * ofTarget is where the view puts the month's target, already formatted as text; it has to stay in
 * all three languages.
 */
export default texts({
  title: ['Targets of the year', 'أهداف السنة', "Objectifs de l'année"],
  sold: ['Sold', 'المبيعات', 'Vendu'],
  target: ['Target', 'الهدف', 'Objectif'],
  byToday: ['Expected by today', 'المتوقع حتى اليوم', 'Attendu à ce jour'],
  behind: ['Behind', 'متأخر بمقدار', 'Retard'],
  ahead: ['Ahead', 'متقدم بمقدار', 'Avance'],
  earlier: ['Earlier months', 'الأشهر السابقة', 'Mois précédents'],
  ofTarget: ['of {0}', 'من {0}', 'sur {0}'],
  none: ['No targets for this year', 'لا توجد أهداف لهذه السنة', 'Aucun objectif pour cette année'],
  noneMore: [
    'Your company has not set any yet.',
    'لم تحدد شركتك أي أهداف بعد.',
    "Votre entreprise n'en a pas encore fixé.",
  ],
  helpPace: [
    'The long mark shows where you should be today.',
    'تبيّن العلامة الطويلة أين ينبغي أن تكون اليوم.',
    "Le grand trait montre où vous devriez en être aujourd'hui.",
  ],
  helpRefresh: [
    'This is how old the figures are. Tap to ask your company for new ones.',
    'هذا عمر الأرقام. اضغط لطلب أرقام جديدة من شركتك.',
    "L'âge des chiffres. Touchez pour en demander de nouveaux à votre entreprise.",
  ],
});
