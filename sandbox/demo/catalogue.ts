/** What the distributor sells: products in their sizes, packed in boxes, cartons and pallets. */

/**
 * Sizes stand with the price of a piece, such as "330 ml 0.75". The pack tells the pieces of a box, the boxes of a carton
 * and the cartons of a pallet ("24x6x40"), or the pieces of a carton where there are no boxes ("24"). It is empty for what
 * is sold one by one.
 */
type Product = [
  english: string,
  arabic: string,
  french: string,
  pack: string,
  sizes: string,
  special?: Special,
];

/** What sets an item apart from goods that are counted in pieces. */
export interface Special {
  /** Comes in batches: "chosen" by the salesman, or the "earliest" to expire first. */
  batches?: 'chosen' | 'earliest';
  /** Sold by weight; so many grams are usual for a piece. Its price is that of a kilo. */
  grams?: number;
  /** Each piece has its number. */
  serials?: true;
  /** Booklets of coupons, each with the numbers that it holds. */
  coupons?: true;
  /**
   * Work that is done rather than goods handed over. It is still sized and priced like a single
   * piece: "60" for the cleaning gives one unit, no packs and a price of 60.
   */
  service?: true;
  /** Given away: by the promotions, or as a gift within a customer's limits. */
  free?: 'promotion' | 'gift';
  /** The share of its value that goes to the state as excise. */
  excise?: number;
}

/**
 * Order matters here, because item numbers come from the position of a product in its category and
 * of a size in its product. Add new ones at the end: a product put before orange juice would move
 * 1031 to 1041, and the booklets that name 1031 would hold something else. A category has room for
 * 99 products, as the hundredth would run into the numbers of the next category, and a product
 * should keep to nine sizes, as an eleventh would get the number of the next product's first size.
 * Names are in English, Arabic and French, in that order.
 */
export const categories: { id: number; name: [string, string, string]; products: Product[] }[] = [
  {
    id: 1,
    name: ['Water and juices', 'مياه وعصائر', 'Eaux et jus'],
    products: [
      ['Still water', 'مياه شرب', 'Eau plate', '12x4', '200 ml 0.5, 330 ml 0.75, 600 ml 1, 1.5 L 2'],
      ['Sparkling water', 'مياه غازية', 'Eau gazeuse', '6x4', '250 ml 2.5, 330 ml 3, 750 ml 5.5'],
      ['Orange juice', 'عصير برتقال', "Jus d'orange", '6x4', '200 ml 1.5, 330 ml 2.25, 1 L 6, 1.75 L 10'],
      ['Mango nectar', 'نكتار مانجو', 'Nectar de mangue', '6x4', '200 ml 1.5, 330 ml 2.25, 1 L 6.5'],
      ['Apple juice', 'عصير تفاح', 'Jus de pomme', '6x4', '200 ml 1.5, 330 ml 2.25, 1 L 6'],
      ['Pomegranate juice', 'عصير رمان', 'Jus de grenade', '6x4', '200 ml 2, 330 ml 3, 1 L 9'],
      ['Guava nectar', 'نكتار جوافة', 'Nectar de goyave', '6x4', '200 ml 1.5, 1 L 6.5'],
      ['Lemon and mint', 'ليمون بالنعناع', 'Citron et menthe', '6x4', '200 ml 1.75, 330 ml 2.5, 1 L 7'],
    ],
  },
  {
    id: 2,
    name: ['Dairy', 'ألبان', 'Produits laitiers'],
    products: [
      [
        'Fresh milk',
        'حليب طازج',
        'Lait frais',
        '12',
        '200 ml 1.5, 500 ml 3, 1 L 5.5, 2 L 10',
        { batches: 'chosen' },
      ],
      ['Low-fat milk', 'حليب قليل الدسم', 'Lait demi-écrémé', '12', '200 ml 1.5, 1 L 5.5, 2 L 10'],
      ['Long-life milk', 'حليب طويل الأجل', 'Lait longue conservation', '6x4', '200 ml 1.75, 1 L 6'],
      ['Laban', 'لبن', 'Laban', '12', '200 ml 1.25, 500 ml 2.5, 1 L 4.5, 2 L 8'],
      [
        'Plain yoghurt',
        'زبادي',
        'Yaourt nature',
        '6x4',
        '100 g 1, 170 g 1.5, 500 g 4, 1 kg 7',
        { batches: 'earliest' },
      ],
      ['Strawberry yoghurt', 'زبادي بالفراولة', 'Yaourt à la fraise', '6x4', '100 g 1.25, 170 g 2'],
      ['Labneh', 'لبنة', 'Labneh', '12', '200 g 6, 400 g 11, 900 g 22'],
      ['White cheese', 'جبنة بيضاء', 'Fromage blanc', '12', '200 g 7, 500 g 15, 1 kg 28'],
      ['Cheese slices', 'شرائح جبن', 'Fromage en tranches', '6x6', '200 g 8, 400 g 15'],
      ['Cream', 'قشطة', 'Crème', '12x4', '125 ml 3, 250 ml 5.5'],
      ['Butter', 'زبدة', 'Beurre', '10x4', '100 g 5, 200 g 9.5, 400 g 18'],
    ],
  },
  {
    id: 3,
    name: ['Rice and pulses', 'أرز وبقوليات', 'Riz et légumineuses'],
    products: [
      ['Basmati rice', 'أرز بسمتي', 'Riz basmati', '4', '1 kg 11, 2 kg 21, 5 kg 50, 10 kg 95'],
      ['Egyptian rice', 'أرز مصري', 'Riz égyptien', '4', '1 kg 7, 2 kg 13.5, 5 kg 32'],
      ['Red lentils', 'عدس أحمر', 'Lentilles corail', '12', '400 g 5, 1 kg 11'],
      ['Chickpeas', 'حمص', 'Pois chiches', '12', '400 g 5.5, 1 kg 12'],
      ['White beans', 'فاصوليا بيضاء', 'Haricots blancs', '12', '400 g 6, 1 kg 13'],
      ['Bulgur', 'برغل', 'Boulgour', '12', '400 g 4.5, 1 kg 9.5'],
      ['Oats', 'شوفان', "Flocons d'avoine", '12', '400 g 8, 900 g 16'],
    ],
  },
  {
    id: 4,
    name: ['Canned food', 'معلبات', 'Conserves'],
    products: [
      ['Tuna in oil', 'تونة بالزيت', "Thon à l'huile", '4x12', '95 g 5.5, 170 g 8.5'],
      ['Tuna in water', 'تونة بالماء', 'Thon au naturel', '4x12', '95 g 5.5, 170 g 8.5'],
      ['Fava beans', 'فول مدمس', 'Fèves', '6x4', '400 g 3.5, 450 g 4'],
      ['Sweet corn', 'ذرة حلوة', 'Maïs doux', '6x4', '200 g 3.5, 340 g 5'],
      ['Mushrooms', 'فطر', 'Champignons', '6x4', '200 g 4, 400 g 6.5'],
      ['Tomato paste', 'معجون طماطم', 'Concentré de tomate', '8x6', '70 g 1.25, 135 g 2, 400 g 5'],
      ['Peeled tomatoes', 'طماطم مقشرة', 'Tomates pelées', '6x4', '400 g 4.5, 800 g 8'],
      ['Green peas', 'بازلاء خضراء', 'Petits pois', '6x4', '200 g 3, 400 g 4.5'],
      ['Pineapple slices', 'شرائح أناناس', "Tranches d'ananas", '6x4', '230 g 4.5, 560 g 9'],
    ],
  },
  {
    id: 5,
    name: ['Oils and sauces', 'زيوت وصلصات', 'Huiles et sauces'],
    products: [
      ['Sunflower oil', 'زيت دوار الشمس', 'Huile de tournesol', '6', '750 ml 12, 1.5 L 22, 3 L 42'],
      ['Corn oil', 'زيت ذرة', 'Huile de maïs', '6', '750 ml 14, 1.5 L 26'],
      ['Olive oil', 'زيت زيتون', "Huile d'olive", '12', '250 ml 16, 500 ml 29, 1 L 55'],
      ['Ketchup', 'كاتشب', 'Ketchup', '12', '340 g 6, 500 g 8.5, 1 kg 15'],
      ['Mayonnaise', 'مايونيز', 'Mayonnaise', '12', '235 ml 7.5, 473 ml 13, 946 ml 24'],
      ['Hot sauce', 'صلصة حارة', 'Sauce piquante', '12x2', '88 ml 4, 170 ml 6.5'],
      ['Vinegar', 'خل', 'Vinaigre', '12', '473 ml 3.5, 946 ml 6'],
      ['Tahini', 'طحينة', 'Tahini', '12', '400 g 13, 800 g 24'],
      ['Pomegranate molasses', 'دبس رمان', 'Mélasse de grenade', '12', '250 ml 9, 500 ml 16'],
    ],
  },
  {
    id: 6,
    name: ['Tea and coffee', 'شاي وقهوة', 'Thé et café'],
    products: [
      ['Black tea bags', 'شاي أسود أكياس', 'Thé noir en sachets', '12x3', '25 pcs 6, 50 pcs 11, 100 pcs 20'],
      ['Green tea bags', 'شاي أخضر أكياس', 'Thé vert en sachets', '12x3', '25 pcs 8, 100 pcs 27'],
      ['Loose tea', 'شاي سائب', 'Thé en vrac', '12x2', '200 g 12, 400 g 23'],
      ['Arabic coffee', 'قهوة عربية', 'Café arabe', '12x2', '250 g 18, 500 g 34'],
      ['Turkish coffee', 'قهوة تركية', 'Café turc', '12x2', '100 g 9, 250 g 21'],
      ['Instant coffee', 'قهوة سريعة الذوبان', 'Café soluble', '12', '50 g 12, 100 g 22, 200 g 40'],
      ['Sugar', 'سكر', 'Sucre', '10', '1 kg 4.5, 2 kg 8.5, 5 kg 20'],
    ],
  },
  {
    id: 7,
    name: ['Snacks and sweets', 'وجبات خفيفة وحلويات', 'Snacks et confiseries'],
    products: [
      ['Salted crisps', 'رقائق مملحة', 'Chips salées', '14x4', '15 g 0.5, 45 g 1.5, 160 g 6'],
      ['Chilli crisps', 'رقائق حارة', 'Chips au piment', '14x4', '15 g 0.5, 45 g 1.5, 160 g 6'],
      ['Date biscuits', 'معمول بالتمر', 'Biscuits aux dattes', '12x4', '16 g 0.75, 200 g 8'],
      ['Cream wafers', 'ويفر بالكريمة', 'Gaufrettes fourrées', '12x6', '18 g 0.5, 40 g 1'],
      ['Milk chocolate', 'شوكولاتة بالحليب', 'Chocolat au lait', '24x6x40', '25 g 2, 45 g 3.5, 90 g 7'],
      ['Roasted peanuts', 'فول سوداني محمص', 'Cacahuètes grillées', '12x6', '30 g 1, 150 g 6, 300 g 11'],
      ['Mixed nuts', 'مكسرات مشكلة', 'Mélange de noix', '12x2', '150 g 14, 300 g 26'],
      ['Halva', 'حلاوة طحينية', 'Halva', '12x2', '250 g 9, 500 g 16'],
      ['Stuffed dates', 'تمر محشو', 'Dattes fourrées', '12', '250 g 18, 500 g 34'],
    ],
  },
  {
    id: 8,
    name: ['Household', 'مستلزمات منزلية', 'Maison'],
    products: [
      ['Washing-up liquid', 'سائل غسيل الصحون', 'Liquide vaisselle', '12', '500 ml 6, 1 L 11'],
      ['Washing powder', 'مسحوق غسيل', 'Lessive en poudre', '6', '1.5 kg 18, 3 kg 34, 6 kg 62'],
      ['Kitchen towels', 'مناديل مطبخ', 'Essuie-tout', '6', '2 rolls 9, 6 rolls 24'],
      ['Facial tissues', 'مناديل وجه', 'Mouchoirs', '5x6', '100 pcs 2.5, 200 pcs 4'],
      ['Bin bags', 'أكياس نفايات', 'Sacs-poubelle', '12', '30 L 8, 50 L 10, 120 L 16'],
      ['Aluminium foil', 'ورق ألمنيوم', 'Papier aluminium', '24', '10 m 6, 30 m 15'],
    ],
  },
  {
    id: 9,
    name: ['Frozen food', 'مجمدات', 'Surgelés'],
    products: [
      ['Frozen chicken', 'دجاج مجمد', 'Poulet surgelé', '10', '900 g 15, 1 kg 16.5, 1.2 kg 19'],
      ['Chicken nuggets', 'ناجتس دجاج', 'Nuggets de poulet', '12', '270 g 12, 400 g 17, 750 g 29'],
      ['Beef burgers', 'برجر لحم', 'Steaks hachés', '12', '4 pcs 11, 8 pcs 20, 24 pcs 54'],
      ['Frozen fries', 'بطاطس مجمدة', 'Frites surgelées', '10', '750 g 7, 1 kg 9, 2.5 kg 20'],
      ['Frozen okra', 'بامية مجمدة', 'Gombos surgelés', '20', '400 g 6, 900 g 12'],
      ['Frozen spinach', 'سبانخ مجمدة', 'Épinards surgelés', '20', '400 g 5, 900 g 10'],
      ['Molokhia', 'ملوخية', 'Corète', '20', '400 g 5, 900 g 10'],
      ['Prawns', 'روبيان', 'Crevettes', '10', '400 g 28, 1 kg 64'],
      ['Puff pastry', 'عجينة مورقة', 'Pâte feuilletée', '12', '400 g 8, 1 kg 17'],
      [
        'Vanilla ice cream',
        'آيس كريم فانيليا',
        'Glace à la vanille',
        '6',
        '120 ml 3, 500 ml 11, 1 L 19, 2 L 34',
      ],
      ['Chocolate ice cream', 'آيس كريم شوكولاتة', 'Glace au chocolat', '6', '120 ml 3, 500 ml 11, 1 L 19'],
    ],
  },
  {
    id: 10,
    name: ['Spices and baking', 'بهارات ومستلزمات خبز', 'Épices et pâtisserie'],
    products: [
      ['Black pepper', 'فلفل أسود', 'Poivre noir', '12x4', '50 g 5, 100 g 9, 200 g 17'],
      ['Cardamom', 'هيل', 'Cardamome', '12x4', '30 g 9, 100 g 27, 250 g 62'],
      ['Cumin', 'كمون', 'Cumin', '12x4', '50 g 4, 100 g 7, 200 g 13'],
      ['Turmeric', 'كركم', 'Curcuma', '12x4', '50 g 3, 100 g 5, 200 g 9'],
      ['Saffron', 'زعفران', 'Safran', '12', '1 g 14, 2 g 26'],
      ['Mandi spices', 'بهارات مندي', 'Épices à mandi', '12x4', '50 g 5, 100 g 9'],
      ['Salt', 'ملح', 'Sel', '12x2', '700 g 2, 1 kg 2.5'],
      ['White flour', 'طحين أبيض', 'Farine blanche', '10', '1 kg 3.5, 2 kg 6.5, 5 kg 15, 10 kg 28'],
      ['Brown flour', 'طحين أسمر', 'Farine complète', '10', '1 kg 4, 2 kg 7.5'],
      ['Yeast', 'خميرة', 'Levure', '12x6', '11 g 0.5, 125 g 6, 500 g 18'],
      ['Baking powder', 'بيكنج باودر', 'Levure chimique', '12x4', '100 g 3, 225 g 6'],
      ['Vanilla', 'فانيليا', 'Vanille', '12x6', '2 g 0.5, 100 g 9'],
      ['Cocoa', 'كاكاو', 'Cacao', '12', '100 g 9, 225 g 18'],
    ],
  },
  {
    id: 11,
    name: ['Fresh, by weight', 'طازج بالوزن', 'Frais, au poids'],
    products: [
      ['Whole chicken', 'دجاج كامل', 'Poulet entier', '', '18', { grams: 1_100 }],
      ['Akkawi cheese', 'جبنة عكاوي', 'Fromage akkawi', '', '42', { grams: 900 }],
    ],
  },
  {
    id: 12,
    name: ['Water dispensers', 'برادات المياه', 'Fontaines à eau'],
    products: [
      ['Hot and cold dispenser', 'براد ساخن وبارد', 'Fontaine chaud et froid', '', '390', { serials: true }],
      ['Water coupons', 'كوبونات مياه', 'Coupons eau', '', '20 x 19 L 180', { coupons: true }],
      ['Dispenser cleaning', 'تنظيف البراد', 'Nettoyage de fontaine', '', '60', { service: true }],
      ['Delivery upstairs', 'توصيل إلى الطوابق', "Livraison à l'étage", '', '10', { service: true }],
    ],
  },
  {
    id: 13,
    name: ['Energy and gifts', 'مشروبات طاقة وهدايا', 'Énergie et cadeaux'],
    products: [
      ['Energy drink', 'مشروب طاقة', 'Boisson énergisante', '24', '250 ml 6', { excise: 1 }],
      ['Coffee mug', 'كوب قهوة', 'Tasse à café', '12', '8', { free: 'gift' }],
      ['Cocoa sachet', 'كيس كاكاو تجريبي', 'Sachet de cacao', '50', '15 g 1', { free: 'promotion' }],
      ['Tea glass', 'كأس شاي', 'Verre à thé', '', '5', { free: 'gift' }],
    ],
  },
];

/** What the categories belong to. */
export const DEPARTMENTS: { id: number; name: [string, string, string]; categories: number[] }[] = [
  { id: 101, name: ['Drinks', 'مشروبات', 'Boissons'], categories: [1, 6, 13] },
  { id: 102, name: ['Food', 'أغذية', 'Alimentation'], categories: [2, 3, 4, 5, 7, 9, 10, 11] },
  { id: 103, name: ['Home and services', 'المنزل والخدمات', 'Maison et services'], categories: [8, 12] },
];

/** The category that an item belongs to. */
export const categoryOf = (ItemID: number): number => Math.floor(ItemID / 1_000);

/**
 * The numbers that stand in an item's list of units. Gram and kilo are a scale of their own for
 * goods sold by weight and never mix with the other four. A carton is 3 whether or not there are
 * boxes below it, so goods packed "24" go straight from 1 to 3.
 */
export const UNIT = { piece: 1, box: 2, carton: 3, pallet: 4, gram: 5, kilo: 6 } as const;

/** The units by how many packs there are between them. */
const UNITS = [
  [UNIT.piece],
  [UNIT.piece, UNIT.carton],
  [UNIT.piece, UNIT.box, UNIT.carton],
  [UNIT.piece, UNIT.box, UNIT.carton, UNIT.pallet],
] as const;

/**
 * One size of one product, with the product's special traits directly on it. Units and packs are
 * read side by side: packs has one entry fewer, and packs[i] tells how many of units[i] make one
 * of units[i + 1]. Still water, packed "12x4", has units 1, 2, 3 and packs 12, 4, so a carton is
 * 48 pieces; at 0.75 for a 330 ml piece, that carton comes to 36 by plain multiplication.
 */
export interface CatalogueItem extends Special {
  /**
   * Category times 1000, plus the product's place times 10, plus the size's place, both places
   * counted from one. The water coupons are 12021: category 12, second product, first size.
   */
  ItemID: number;
  /**
   * The same number that categoryOf works out from ItemID, as 12021 divided by 1000 and rounded
   * down is 12. This holds while a category stays below 100 products.
   */
  CategoryID: number;
  /**
   * Each name carries the size in its own language, so that two sizes of a product can be told
   * apart by name alone. Where the catalogue gives a price without a size, as for the tea glass,
   * it is the bare product name.
   */
  names: readonly [english: string, arabic: string, french: string];
  /** The smallest first. */
  units: readonly number[];
  /** How many of each unit make the next one. */
  packs: readonly number[];
  /** Of the smallest unit. */
  price: number;
}

/** What the English words of the sizes are in Arabic and French. */
const MEASURES: Record<string, [arabic: string, french: string]> = {
  ml: ['مل', 'ml'],
  L: ['لتر', 'L'],
  g: ['جم', 'g'],
  kg: ['كجم', 'kg'],
  m: ['م', 'm'],
  pcs: ['حبة', 'pièces'],
  rolls: ['لفة', 'rouleaux'],
};

/**
 * Puts the size behind the name and swaps each run of Latin letters for its word in MEASURES,
 * leaving digits and spaces alone: "100 pcs" becomes "100 pièces" in French. Words that are not in
 * the table stay as they are, such as the "x" in "20 x 19 L". Case counts, so litres must be
 * written "L". The language is the position within a MEASURES entry, 0 for Arabic and 1 for
 * French, not the position in names. Trimming removes the space left behind by an empty label.
 */
const sizedIn = (name: string, label: string, language: 0 | 1): string =>
  `${name} ${label.replace(/[A-Za-z]+/g, (word) => MEASURES[word]?.[language] ?? word)}`.trim();

/** One item for each size of each product. */
export const items: readonly CatalogueItem[] = categories.flatMap(({ id, products }) =>
  products.flatMap(([english, arabic, french, pack, sizes, special = {}], product) =>
    sizes.split(', ').map((sized, size) => {
      // Splits the price from the end: "330 ml 0.75" gives the label "330 ml" and the price
      // "0.75". The label has to match as little as possible, or it would swallow all of the price
      // but its last digit. A lone "18" gives an empty label and the price 18. Since sizes are
      // separated by a comma and a space, prices need a decimal point. Text that does not end in a
      // number matches nothing, and its price becomes NaN.
      const [, label = '', price] = /^(.*?) ?([\d.]+)$/.exec(sized) ?? [];
      // Goods by weight ignore their pack text and have one step, 1000 grams to the kilo. For the
      // others "12x4" becomes 12 and 4. An empty pack splits into one empty string, which Number
      // would turn into 0; the filter drops it, so that there are no packs and the item is sold by
      // the piece alone. The number of packs then picks the row of UNITS, which has rows for none
      // up to three.
      const packs = special.grams ? [1_000] : pack.split('x').filter(Boolean).map(Number);
      // For the 330 ml orange juice, third product and second size of category 1, the number is
      // 1000 + 30 + 2 = 1032. A price by weight is given for a kilo but kept for a gram, the
      // smallest unit: 18 becomes 0.018, so a usual chicken of 1100 grams comes to 19.80. The
      // special traits are spread over every size of the product, so all four sizes of fresh milk,
      // 2011 to 2014, have their batches chosen. They share no field name with the values above
      // them and so replace none.
      return {
        ItemID: id * 1000 + (product + 1) * 10 + size + 1,
        CategoryID: id,
        names: [`${english} ${label}`.trim(), sizedIn(arabic, label, 0), sizedIn(french, label, 1)] as const,
        units: special.grams ? [UNIT.gram, UNIT.kilo] : UNITS[packs.length]!,
        packs,
        price: special.grams ? Number(price) / 1_000 : Number(price),
        ...special,
      };
    }),
  ),
);
