import { texts } from '../../base/texts.ts';

export default texts({ delete: ['Delete', 'حذف', 'Supprimer'] });
