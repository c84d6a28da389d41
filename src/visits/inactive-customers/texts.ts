import { texts } from '../../base/texts.ts';

export default texts({ title: ['Inactive customers', 'عملاء متوقفون', 'Clients inactifs'] });
