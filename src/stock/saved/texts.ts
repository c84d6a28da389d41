import { texts } from '../../base/translations.ts';

export default texts({
  documents: ['Stock documents', 'مستندات المخزون', 'Documents de stock'],
  load: ['Load', 'تحميل', 'Chargement'],
  unload: ['Unload', 'تفريغ', 'Déchargement'],
  preparedLoad: ['Prepared load', 'حمولة مجهزة', 'Chargement préparé'],
  sentBack: ['sent back', 'أُعيد', 'renvoyé'],
  request: ['Stock request', 'طلب بضاعة', 'Demande de stock'],
  storeAdjustment: ['Store adjustment', 'تسوية مستودع', "Ajustement d'entrepôt"],
  stocktaking: ['Stocktaking', 'جرد الشاحنة', 'Inventaire'],
  settledBy: ['Settled by', 'تمت التسوية بـ', 'Réglé par'],
  nextOwner: ['Van goes to', 'يستلم الشاحنة', 'Véhicule remis à'],
  reason: ['Reason', 'السبب', 'Motif'],
  witness: ['Witness', 'الشاهد', 'Témoin'],
  printAll: ['Print these', 'طباعتها', 'Les imprimer'],
  wasInVan: ['{0} in the books', 'في الدفاتر {0}', '{0} dans les comptes'],
  exchange: ['Goods exchange', 'تبادل بضاعة', 'Échange de marchandises'],
  givenBy: ['Given by', 'من', 'Donné par'],
  takenBy: ['Taken by', 'إلى', 'Pris par'],
  reference: ['Reference', 'المرجع', 'Référence'],
  note: ['Note', 'ملاحظة', 'Note'],
  unloadRequest: ['Unload request', 'طلب تفريغ', 'Demande de déchargement'],
});
