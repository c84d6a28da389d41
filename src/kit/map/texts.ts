/*
 * Holds the words of the map, each entry in the order English, Arabic, French, with {0} where a
 * count or distance goes.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  map: ['Map', 'خريطة', 'Carte'],
  closer: ['Zoom in', 'تكبير', 'Zoom avant'],
  farther: ['Zoom out', 'تصغير', 'Zoom arrière'],
  me: ['My position', 'موقعي', 'Ma position'],
  close: ['Close', 'إغلاق', 'Fermer'],
  several: ['{0} places here', 'عدد المواقع هنا: {0}', '{0} lieux ici'],
  loading: ['Loading the map', 'جارٍ تحميل الخريطة', 'Chargement de la carte'],
  m: ['{0} m', '{0} م', '{0} m'],
  km: ['{0} km', '{0} كم', '{0} km'],
});
