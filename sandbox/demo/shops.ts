/** Shops in the districts of one city: names and places, for those who make customers of them. */

export const areas = [
  { id: 1, parent: 0, level: 1, name: ['Saudi Arabia', 'السعودية', 'Arabie saoudite'] },
  { id: 2, parent: 1, level: 2, name: ['Riyadh', 'الرياض', 'Riyad'] },
  { id: 3, parent: 2, level: 3, name: ['Central Riyadh', 'وسط الرياض', 'Riyad centre'] },
  { id: 4, parent: 2, level: 3, name: ['North Riyadh', 'شمال الرياض', 'Riyad nord'] },
  { id: 5, parent: 2, level: 3, name: ['East Riyadh', 'شرق الرياض', 'Riyad est'] },
  { id: 10, parent: 3, level: 4, name: ['Al Olaya', 'العليا', 'Al Olaya'], centre: [24.6948, 46.6853] },
  {
    id: 11,
    parent: 3,
    level: 4,
    name: ['As Sulimaniyah', 'السليمانية', 'As Soulaymania'],
    centre: [24.7061, 46.7038],
  },
  { id: 12, parent: 3, level: 4, name: ['Al Malaz', 'الملز', 'Al Malaz'], centre: [24.6662, 46.7331] },
  { id: 13, parent: 3, level: 4, name: ['Al Murabba', 'المربع', 'Al Mourabba'], centre: [24.6563, 46.7095] },
  { id: 14, parent: 4, level: 4, name: ['An Nakheel', 'النخيل', 'An Nakhil'], centre: [24.7454, 46.6417] },
  { id: 15, parent: 4, level: 4, name: ['Al Yasmin', 'الياسمين', 'Al Yasmin'], centre: [24.8229, 46.6443] },
  { id: 16, parent: 5, level: 4, name: ['Ar Rawdah', 'الروضة', 'Ar Rawdah'], centre: [24.7386, 46.7726] },
  { id: 17, parent: 5, level: 4, name: ['An Naseem', 'النسيم', 'An Nassim'], centre: [24.7253, 46.8317] },
] as const;

/**
 * Labels stand in the order English, Arabic, French, as `name` does in `areas`. The keys are also
 * the list of allowed kinds: the shop rows and `Shop.kind` take their type from them, so a
 * misspelt kind does not compile, and a key can be removed only when no shop uses it.
 */
export const kinds = {
  grocery: ['Grocery', 'بقالة', 'Épicerie'],
  market: ['Supermarket', 'سوبرماركت', 'Supermarché'],
  bakery: ['Bakery', 'مخبز', 'Boulangerie'],
  cafe: ['Café', 'مقهى', 'Café'],
  restaurant: ['Restaurant', 'مطعم', 'Restaurant'],
} as const;

/** Shops by district, in the order in which a van passes them. */
const shops: Record<number, [kind: keyof typeof kinds, name: string, arabic: string][]> = {
  10: [
    ['grocery', 'Al Noor', 'النور'],
    ['market', 'Olaya Star', 'نجمة العليا'],
    ['cafe', 'Morning Cup', 'فنجان الصباح'],
    ['grocery', 'Abu Faisal', 'أبو فيصل'],
    ['restaurant', 'Bait Al Mandi', 'بيت المندي'],
    ['market', 'Family Basket', 'سلة العائلة'],
    ['bakery', 'Golden Wheat', 'القمح الذهبي'],
    ['grocery', 'Tahlia Corner', 'ركن التحلية'],
    ['cafe', 'Qahwa House', 'دار القهوة'],
    ['market', 'City Fresh', 'طازج المدينة'],
  ],
  11: [
    ['grocery', 'Al Amal', 'الأمل'],
    ['bakery', 'Sham Oven', 'فرن الشام'],
    ['market', 'Thalatheen', 'الثلاثين'],
    ['restaurant', 'Najd Table', 'مائدة نجد'],
    ['grocery', 'Al Baraka', 'البركة'],
    ['cafe', 'Blue Door', 'الباب الأزرق'],
    ['grocery', 'Umm Khalid', 'أم خالد'],
    ['market', 'Daily Needs', 'حاجات اليوم'],
    ['restaurant', 'Grill Garden', 'حديقة المشاوي'],
    ['grocery', 'Al Wafa', 'الوفاء'],
  ],
  12: [
    ['market', 'Malaz Centre', 'مركز الملز'],
    ['grocery', 'Al Jazeera', 'الجزيرة'],
    ['bakery', 'Warm Loaf', 'الرغيف الدافئ'],
    ['grocery', 'Stadium', 'الملعب'],
    ['cafe', 'Dates and Coffee', 'تمر وقهوة'],
    ['restaurant', 'Al Bukhari', 'البخاري'],
    ['grocery', 'Al Salam', 'السلام'],
    ['market', 'Green Aisle', 'الممر الأخضر'],
    ['grocery', 'Siteen Street', 'شارع الستين'],
    ['bakery', 'Saj Corner', 'ركن الصاج'],
  ],
  13: [
    ['grocery', 'Old Palace', 'القصر القديم'],
    ['market', 'Murabba', 'المربع'],
    ['restaurant', 'Al Qaria', 'القرية'],
    ['grocery', 'Al Hilal', 'الهلال'],
    ['cafe', 'Museum', 'المتحف'],
    ['grocery', 'Al Rayyan', 'الريان'],
    ['bakery', 'Tamees House', 'بيت التميس'],
    ['market', 'Low Price', 'السعر القليل'],
    ['grocery', 'Abu Turki', 'أبو تركي'],
    ['restaurant', 'Spice Road', 'طريق البهارات'],
  ],
  14: [
    ['market', 'Palm', 'النخيل'],
    ['cafe', 'Campus Cup', 'فنجان الجامعة'],
    ['grocery', 'Al Waha', 'الواحة'],
    ['restaurant', 'Sea Basket', 'سلة البحر'],
    ['grocery', 'Al Rabie', 'الربيع'],
    ['bakery', 'Brioche Lane', 'ممر البريوش'],
    ['market', 'North Gate', 'بوابة الشمال'],
    ['grocery', 'Al Fajr', 'الفجر'],
    ['cafe', 'Quiet Corner', 'الركن الهادئ'],
    ['grocery', 'Al Manar', 'المنار'],
  ],
  15: [
    ['market', 'Jasmine', 'الياسمين'],
    ['grocery', 'Al Ihsan', 'الإحسان'],
    ['restaurant', 'Kabsa Time', 'وقت الكبسة'],
    ['grocery', 'New Dawn', 'الفجر الجديد'],
    ['bakery', 'Three Ears', 'السنابل الثلاث'],
    ['market', 'Home Pantry', 'مؤونة البيت'],
    ['grocery', 'Al Shifa', 'الشفاء'],
    ['cafe', 'Slow Roast', 'تحميص هادئ'],
    ['grocery', 'Al Khair', 'الخير'],
    ['market', 'Green Valley', 'الوادي الأخضر'],
  ],
};

/** Shops that other salesmen serve, by their districts. */
const othersShops: typeof shops = {
  16: [
    ['market', 'Rawdah Centre', 'مركز الروضة'],
    ['grocery', 'Al Andalus', 'الأندلس'],
    ['bakery', 'Morning Bread', 'خبز الصباح'],
    ['cafe', 'Corner Seat', 'المقعد الجانبي'],
    ['grocery', 'Abu Saad', 'أبو سعد'],
  ],
  17: [
    ['grocery', 'Naseem Stores', 'مخازن النسيم'],
    ['restaurant', 'Hijaz Kitchen', 'مطبخ الحجاز'],
    ['market', 'East Gate', 'بوابة الشرق'],
    ['grocery', 'Al Huda', 'الهدى'],
    ['cafe', 'Sunrise', 'الشروق'],
  ],
};

/**
 * Just the entries of `areas` that have a `centre`, which are the districts of level 4. This works
 * because `as const` gives each entry a type of its own; code that holds an `Area` can read
 * `centre` without a check.
 */
type Area = Extract<(typeof areas)[number], { centre: unknown }>;

/** A shop with its place in the row of shops that a van passes in the district. */
export interface Shop {
  /**
   * The entry of `areas` itself, not a copy, so all shops of a district share one object and its
   * `parent` leads on to the part of the city.
   */
  area: Area;
  /**
   * A key, not a label; the words for it are looked up in `kinds`.
   */
  kind: keyof typeof kinds;
  /**
   * In Latin letters. Shops have two names where areas have three, so there is no French one to
   * fall back on.
   */
  name: string;
  arabic: string;
  /**
   * Counts from 0 and starts again in each district: Olaya Star has place 1 in district 10, and
   * Sham Oven has place 1 in district 11. It identifies a shop only together with `area.id`.
   */
  place: number;
}

/**
 * Goes through `areas`, not through the keys of the map, so districts come out in the order of
 * `areas`. The country, the city and its three parts have no `centre` and add nothing; the same
 * test narrows the type to `Area`. A district without shops in the map, as 16 is in `shops`, falls
 * back to an empty list. Shops under a number that is no district in `areas` would be left out
 * without an error.
 */
const inTheirOrder = (byDistrict: typeof shops): Shop[] =>
  areas.flatMap((area) =>
    'centre' in area
      ? (byDistrict[area.id] ?? []).map(([kind, name, arabic], place) => ({
          area,
          kind,
          name,
          arabic,
          place,
        }))
      : [],
  );

/**
 * Six districts with ten shops each make 60, so index 23 is place 3 of the third district, the
 * shop called Stadium. Adding or moving a shop shifts the index of those after it.
 */
export const ownShops = inTheirOrder(shops);
/**
 * Ten shops, five for each of districts 16 and 17, so index 5 is Naseem Stores with place 0. The
 * two maps have no district in common, so no shop is in both lists.
 */
export const shopsOfOthers = inTheirOrder(othersShops);
