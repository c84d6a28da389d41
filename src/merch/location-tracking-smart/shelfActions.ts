/** What can be done at one shelf besides counting its items: a key each, below its name. */
import type { Text } from '../../base/translations.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { type Duty, displayDuty } from '../tracking/displays.ts';
import { sharingDuty } from '../tracking/sharingDuty.ts';
import { TrackMode } from '../tracking/shop.ts';
import type { TrackedLocation } from '../tracking/Tracking.ts';
import type { LocationTrackingSmartController as Screen } from './LocationTrackingSmartController.ts';
import texts from './texts.ts';

/**
 * The name under which an action stands in `shelfActions` is also the key of its chip. `isOffered`
 * and `duty` may be left out: the chip then appears at any shelf and shows its own icon.
 */
interface ShelfAction {
  text: Text;
  icon: IconName;
  isOffered?: (location: TrackedLocation, screen: Screen) => boolean;
  /** Whether it is due or done, where the company wants to know. */
  duty?: (location: TrackedLocation, screen: Screen) => Duty | undefined;
  tap: (location: TrackedLocation, screen: Screen) => unknown;
}

/** Opens what notes its own part of the same tracking. */
const opens =
  (code: string) =>
  ({ LocationID }: TrackedLocation, { core }: Screen) =>
    core.addPanel(code, { LocationID } as never);

/**
 * Order counts, as the chips are drawn in it. Some entries open a panel for the shelf's
 * LocationID, the others call a page of this same screen.
 */
export const shelfActions: Readonly<Record<string, ShelfAction>> = {
  Picture: { text: texts.pictures, icon: 'camera', tap: opens('merch-locationtrackingrefill') },
  Rental: {
    text: texts.display,
    icon: 'eye',
    // A shelf that is not tracked has no display to answer for, so the key goes away there.
    isOffered: ({ LocationTrackModeID }) => LocationTrackModeID !== TrackMode.none,
    duty: ({ display }) => displayDuty(display),
    tap: (location, screen) => screen.pages.display.show(location),
  },
  shareofshelf: {
    text: texts.sharing,
    icon: 'chart',
    // The duty is worked out on each drawing from the location, so the icon follows what has been
    // noted since.
    duty: (location, { app }) => sharingDuty(app, location),
    tap: opens('merch-locationshelfsharing'),
  },
  Planogram: { text: texts.plan, icon: 'list', tap: opens('merch-locationtrackingplanogram') },
  Rotation: { text: texts.rotation, icon: 'sync', tap: opens('merch-locationtrackingrotation') },
  Survey: {
    text: texts.survey,
    icon: 'message',
    // Read from the location itself; a shelf without questions does not offer a survey.
    isOffered: ({ isAsked }) => isAsked,
    tap: opens('merch-locationtrackingsurvey'),
  },
  EmergencyImage: {
    text: texts.emergency,
    icon: 'warn',
    tap: opens('merch-locationtrackingemergencyimage'),
  },
  NumberOfLocations: {
    text: texts.howMany,
    icon: 'count',
    // Opens the second keypad of the shelves page, which checks the number and stores it.
    tap: (location, screen) => screen.pages.shelves.counter.show(location),
  },
  Skip: {
    text: texts.skip,
    icon: 'next',
    // Offered only where states replace counts. A shelf that must be tracked still shows the key,
    // and `skip` answers it with a message.
    isOffered: (_, { hasStates }) => hasStates,
    tap: (location, screen) => screen.pages.shelves.skip(location),
  },
};
/**
 * "Done" and "extra" share the check mark. For no duty, or another value, it gives undefined, and
 * the caller's `??` then falls back to the action's own icon.
 */
export const dutyIcon = (duty: Duty | undefined) =>
  duty === 'due' ? icon('due') : duty === 'done' || duty === 'extra' ? icon('check') : undefined;
