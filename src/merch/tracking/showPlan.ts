/** How goods should stand on a shelf, as the company has drawn it. */
import { messages } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Location } from '../../data/tables/locations.ts';

messages({
  noLocationPlanogram: [
    'There is no plan for this shelf',
    'لا يوجد مخطط لهذا الرف',
    "Il n'y a pas de plan pour ce rayon",
  ],
});

/** The media type of plans. */
export const PLANOGRAM = 3;

/** A plan that was not downloaded is none for whoever stands in front of the shelf. */
export async function showPlan(
  screen: ScreenController,
  { LocationPlanogramId: mediaId }: Pick<Location, 'LocationPlanogramId'>,
): Promise<void> {
  const plan = { fieldName: 'LocationPlanogram', mediaType: PLANOGRAM };
  const [file] = screen.utils.getImageURL({}, plan.fieldName, plan.mediaType, mediaId).split('?', 1);
  if (!file || !(await screen.readFile(file))) return screen.core.showMessage('noLocationPlanogram');
  await screen.core.addPanelModal('core-fullimage', { ...plan, RecordData: {}, mediaId: mediaId! });
}
