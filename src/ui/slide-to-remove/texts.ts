/*
 * Gives a single label, the word for deleting, in three languages.
 */
import { texts } from '../../base/translations.ts';

export default texts({ delete: ['Delete', 'حذف', 'Supprimer'] });
