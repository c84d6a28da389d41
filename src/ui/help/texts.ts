import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Help', 'مساعدة', 'Aide'],
  explain: ['Explain {0}', 'شرح {0}', 'Expliquer {0}'],
  next: ['Next', 'التالي', 'Suivant'],
  back: ['Back', 'السابق', 'Retour'],
  done: ['Got it', 'فهمت', 'Compris'],
  nextTime: ['Explain new screens', 'شرح الشاشات الجديدة', 'Expliquer les nouveaux écrans'],
});
