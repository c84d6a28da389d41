import { texts } from '../../base/texts.ts';

export const orderTexts = texts({
  customerName: ['Name', 'الاسم', 'Nom'],
  distance: ['Distance', 'المسافة', 'Distance'],
  visitSequence: ['Order of visits', 'ترتيب الزيارات', 'Ordre des visites'],
  customerNumber: ['Customer number', 'رقم العميل', 'Numéro de client'],
  customerNumber2: ['Customer number (1, 2, 10)', 'رقم العميل (1، 2، 10)', 'Numéro de client (1, 2, 10)'],
});

export const distanceTexts = texts({ m: ['m', 'م', 'm'], km: ['km', 'كم', 'km'] });
