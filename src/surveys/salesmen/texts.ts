/*
 * Holds the wording of the salesmen checks in English, Arabic and French. `CancelVanMaintenance`
 * is registered by name, the same name the controller gives as `leaving`; the other words are
 * imported directly.
 */
import { messages, texts } from '../../base/translations.ts';

messages({
  CancelVanMaintenance: [
    'Leave without saving your answers?',
    'هل تريد الخروج دون حفظ إجاباتك؟',
    'Quitter sans enregistrer vos réponses ?',
  ],
});

export default texts({
  vanNote: ['Note', 'ملاحظة', 'Note'],
  noteOn: ['Note on {0}', 'ملاحظة عن {0}', 'Note sur {0}'],
  no: ['No', 'لا', 'Non'],
  save: ['Save', 'حفظ', 'Enregistrer'],
  savedToday: [
    'Saved today. Your company does not let you change it.',
    'حُفظ اليوم. لا تسمح شركتك بتغييره.',
    "Enregistré aujourd'hui. Votre entreprise ne permet pas de le modifier.",
  ],
});
