/*
 * Names the screen and its tabs; the button keys must match GROUPS, by which myRouteView looks
 * them up.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  title: ['My route', 'خط سيري', 'Ma tournée'],
  customerRouteButton: ['Route', 'الخط', 'Tournée'],
  customerVisitedButton: ['Visited', 'تمت زيارتهم', 'Visités'],
  customerUnvisitedButton: ['To do', 'المتبقي', 'À faire'],
  customerAllButton: ['All', 'الكل', 'Tous'],
});
