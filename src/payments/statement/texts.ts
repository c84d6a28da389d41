/*
 * Holds the wording of the statement in English, Arabic and French, in that order. One part is
 * registered under message names, the other is exported for the screen to use directly.
 */
import { messages, texts } from '../../base/translations.ts';

// The screen asks for these by name, as in text('NoData'), so importing this module is what makes
// them known.
messages({
  GetReportData: ['Fetching the statement', 'جارٍ جلب كشف الحساب', 'Chargement du relevé'],
  NoData: ['Nothing in these days', 'لا توجد حركات في هذه الفترة', 'Aucun mouvement sur cette période'],
  'NoData.more': [
    'Choose an earlier first day to see more.',
    'اختر تاريخ بداية أقدم لعرض المزيد.',
    'Choisissez un premier jour plus ancien pour en voir plus.',
  ],
});

/**
 * The chips look up MTD, Today, FromDate and ToDate by their own key. {0} takes the day or the
 * amount.
 */
export default texts({
  title: ['Account statement', 'كشف الحساب', 'Relevé de compte'],
  period: ['Period', 'الفترة', 'Période'],
  MTD: ['This month', 'هذا الشهر', 'Ce mois'],
  Today: ['Today', 'اليوم', "Aujourd'hui"],
  FromDate: ['From {0}', 'من {0}', 'Du {0}'],
  ToDate: ['To {0}', 'إلى {0}', 'Au {0}'],
  closing: ['Balance on {0}', 'الرصيد في {0}', 'Solde au {0}'],
  opening: ['Balance before {0}', 'الرصيد قبل {0}', 'Solde avant le {0}'],
  balance: ['Balance {0}', 'الرصيد {0}', 'Solde {0}'],
  needsCompany: [
    'The company makes the statement. Try again when you are back online.',
    'تُعدّ الشركة كشف الحساب. حاول مرة أخرى عند عودة الاتصال.',
    "L'entreprise établit le relevé. Réessayez une fois reconnecté.",
  ],
  again: ['Try again', 'إعادة المحاولة', 'Réessayer'],
});
