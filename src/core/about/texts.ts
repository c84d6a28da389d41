/*
 * Keeps the labels of the about screen, each in English, Arabic and French, in that order.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  title: ['About this app', 'حول التطبيق', "À propos de l'application"],
  version: ['Version', 'النسخة', 'Version'],
  build: ['Build', 'رقم الإصدار', 'Numéro de build'],
  package: ['Package', 'الحزمة', 'Paquet'],
  app: ['App', 'التطبيق', 'Application'],
});
