/** What the company lends its customers, so that its goods are seen and stay cool. It is not for sale, so no list of items has it. */

export interface Equipment {
  id: number;
  name: [english: string, arabic: string, french: string];
  /** Each piece has its serial. */
  isNumbered: boolean;
}

export const FRIDGE = 9001;
export const STAND = 9002;
export const COUNTER_COOLER = 9003;

export const equipment: readonly Equipment[] = [
  { id: FRIDGE, name: ['Upright fridge', 'ثلاجة عمودية', 'Réfrigérateur vertical'], isNumbered: true },
  { id: STAND, name: ['Display stand', 'حامل عرض', 'Présentoir'], isNumbered: false },
  { id: COUNTER_COOLER, name: ['Counter cooler', 'مبرد طاولة', 'Vitrine réfrigérée'], isNumbered: true },
  { id: 9004, name: ['Ice cream freezer', 'مجمدة آيس كريم', 'Congélateur à glaces'], isNumbered: true },
  { id: 9005, name: ['Parasol', 'مظلة', 'Parasol'], isNumbered: false },
  { id: 9006, name: ['Illuminated sign', 'لوحة مضيئة', 'Enseigne lumineuse'], isNumbered: false },
];

export const numberOf = ({ id }: Equipment): string => `EQ-${id - 9000}`;
export const barcodeOf = ({ id }: Equipment): string => `628900000${id}`;
