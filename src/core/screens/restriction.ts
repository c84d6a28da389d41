/** Which screens may not lie on each other, as both would change the same stock or the same documents. */
import type { ScreenController } from './ScreenController.ts';

export function isRestricted(active: ScreenController, next: ScreenController): boolean {
  const types = [active.type, next.type];
  if (types.includes('deliverynoteconversion') && types.includes('stocktaking')) return true;
  if (!active.PanelRestrictioncode || active.PanelRestrictioncode !== next.PanelRestrictioncode) return false;
  const allowed = active.definition.AllowedPanels;
  if (allowed && !allowed.includes(next.type)) return false;
  // The route list may open a stock request for a customer who is not visited.
  const isOffSiteRequest = next.panelCode.includes('isOffSite') && next.panelCode.includes('CustomerID');
  return !(active.type === 'customerlist' && isOffSiteRequest);
}
