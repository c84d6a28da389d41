/*
 * Wording of the help in English, Arabic and French; `{0}` takes a spot's number, `{1}` what it
 * shows.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Help', 'مساعدة', 'Aide'],
  explain: ['Explain {0}: {1}', 'شرح {0}: {1}', 'Expliquer {0} : {1}'],
  next: ['Next', 'التالي', 'Suivant'],
  back: ['Back', 'السابق', 'Retour'],
  done: ['Got it', 'فهمت', 'Compris'],
  nextTime: ['Show help with every screen', 'إظهار الشرح مع كل شاشة', "Afficher l'aide à chaque écran"],
});
