/*
 * Keeps the wording of the quantity keypad in three languages, in the order English, Arabic,
 * French. The default export is looked up by key, while the call to `messages` leaves no result
 * here and so counts only for what it does as the module loads.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Status, Batch, Serial and Coupone are spelled like the list types that `openList` answers with.
 * A placeholder stands in all three languages of its entry: with 3 and 8, `chosen` reads "3 of 8
 * chosen".
 */
export default texts({
  left: ['{0} left', 'متبقٍ {0}', 'reste {0}'],
  tooMany: ['{0} too many', 'زيادة {0}', '{0} en trop'],
  fields: ['What is typed', 'ما يتم إدخاله', 'Ce qui est saisi'],
  otherFields: ['More', 'المزيد', 'Plus'],
  Status: ['By status', 'حسب الحالة', 'Par état'],
  Batch: ['By batch', 'حسب التشغيلة', 'Par lot'],
  noBatch: ['Without a batch', 'بدون تشغيلة', 'Sans lot'],
  Serial: ['Serials', 'الأرقام التسلسلية', 'N° de série'],
  Coupone: ['Coupons', 'القسائم', 'Bons'],
  byDate: ['By date', 'حسب التاريخ', 'Par date'],
  PriceHistory: ['Earlier prices', 'الأسعار السابقة', 'Prix précédents'],
  noPrices: ['No earlier prices', 'لا توجد أسعار سابقة', 'Aucun prix précédent'],
  withTax: ['{0} with tax', '{0} مع الضريبة', '{0} TTC'],
  noEntries: ['Nothing here yet', 'لا يوجد شيء هنا بعد', 'Rien ici pour le moment'],
  addDate: [
    'Choose the first date above.',
    'اختر أول تاريخ أعلاه.',
    'Choisissez la première date ci-dessus.',
  ],
  addSerial: [
    'Scan the first number, or type it above.',
    'امسح أول رقم أو اكتبه أعلاه.',
    'Scannez le premier numéro ou saisissez-le ci-dessus.',
  ],
  scan: ['Scan a serial number', 'مسح رقم تسلسلي', 'Scanner un numéro de série'],
  newSerial: ['Serial number', 'الرقم التسلسلي', 'Numéro de série'],
  checked: ['Checked', 'تم التحقق', 'Vérifié'],
  none: ['None', 'لا شيء', 'Aucun'],
  ofThere: ['of {0}', 'من {0}', 'sur {0}'],
  chosen: ['{0} of {1} chosen', 'اختير {0} من {1}', '{0} sur {1} choisis'],
  status: ['Status', 'الحالة', 'État'],
  made: ['made {0}', 'إنتاج {0}', 'produit le {0}'],
  expires: ['until {0}', 'حتى {0}', "jusqu'au {0}"],
});

// The answers carry the key of their question plus `.yes` or `.no`, so the three keys have to be
// renamed together.
messages({
  unSelectAllSerials: [
    'Change all serials of the list?',
    'هل تريد تغيير كل الأرقام التسلسلية في القائمة؟',
    'Modifier tous les numéros de série de la liste ?',
  ],
  'unSelectAllSerials.yes': ['Change all', 'تغيير الكل', 'Tout modifier'],
  'unSelectAllSerials.no': ['Leave them', 'إبقاؤها كما هي', 'Ne rien changer'],
});
