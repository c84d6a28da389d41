/** What a survey supervisor can do with his day. The company service knows the kinds by these numbers. */
import type { Translations } from '../base/translations.ts';

export type SurveyType = { SurveyTypeID: number } & Record<`SurveyTypeDescLan${1 | 2 | 3 | 4}`, string>;

const surveyType = (SurveyTypeID: number, [english, arabic, french]: Translations): SurveyType => ({
  SurveyTypeID,
  SurveyTypeDescLan1: english,
  SurveyTypeDescLan2: arabic,
  SurveyTypeDescLan3: french,
  SurveyTypeDescLan4: english,
});

export const surveyTypes: readonly SurveyType[] = [
  surveyType(1, ['Visit an area', 'زيارة منطقة', 'Visiter un secteur']),
  surveyType(2, ['Accompany a salesman', 'مرافقة مندوب', 'Accompagner un vendeur']),
  surveyType(3, ['Train a salesman', 'تدريب مندوب', 'Former un vendeur']),
  surveyType(4, ['Audit vans', 'تدقيق الشاحنات', 'Contrôler les véhicules']),
];
