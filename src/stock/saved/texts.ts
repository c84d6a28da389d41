/*
 * Holds the wording that the saved stock screens share, chiefly their titles. Each entry lists
 * English, Arabic and French by position, so a new one must keep that order or show the wrong
 * language.
 */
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
  exchange: ['Goods exchange', 'تبادل بضاعة', 'Échange de marchandises'],
  unloadRequest: ['Unload request', 'طلب تفريغ', 'Demande de déchargement'],
});
