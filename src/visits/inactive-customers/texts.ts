/*
 * Holds the screen's title in English, Arabic and French, in that order.
 */
import { texts } from '../../base/translations.ts';

export default texts({ title: ['Inactive customers', 'عملاء متوقفون', 'Clients inactifs'] });
