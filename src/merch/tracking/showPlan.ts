/** How goods should stand on a shelf, as the company has drawn it. */
import { messages } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { PictureOf } from '../../core/utils/recordPictures.ts';
import type { Location } from '../../data/tables/locations.ts';

// Each entry holds its wording in English, Arabic and French, in that order; `showPlan` picks one
// by its key.
messages({
  noLocationPlanogram: [
    'There is no plan for this shelf',
    'لا يوجد مخطط لهذا الرف',
    "Il n'y a pas de plan pour ce rayon",
  ],
  planNotHere: [
    'The plan is not on this device',
    'المخطط غير موجود على هذا الجهاز',
    "Le plan n'est pas sur cet appareil",
  ],
  'planNotHere.more': [
    'A synchronisation with pictures brings it.',
    'تجلبه المزامنة مع الصور.',
    "Une synchronisation avec les images l'apporte.",
  ],
});

export async function showPlan(
  screen: ScreenController,
  { LocationPlanogramId: mediaId }: Pick<Location, 'LocationPlanogramId'>,
): Promise<void> {
  // Shared by the file check and the viewer, so that both ask for the same picture.
  const plan = { fieldName: 'LocationPlanogram', mediaType: PictureOf.planogram };
  const { core, utils } = screen;
  // An id of 0 counts as no plan, just as null does.
  if (!mediaId) return core.showMessage('noLocationPlanogram');
  // Cuts off the query, so "a.png?v=2" is read as "a.png"; a path without "?" stays whole.
  const [file] = utils.getImageURL({}, plan.fieldName, plan.mediaType, mediaId).split('?', 1);
  // Read before the viewer opens, so that a missing file ends in a message instead.
  if (!(await screen.readFile(file!))) return core.showMessage('planNotHere');
  await core.addPanelModal('core-fullimage', { ...plan, RecordData: {}, mediaId });
}
