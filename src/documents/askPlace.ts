/**
 * Asks where goods come from or go to: in which state they are, or of which batch. Most often all of it lies in one place, and one tap
 * says so.
 *
 *   const place = await askPlace(this, { item, quantity, places });
 *   if (place === 'several') … // he says how much of each
 */
import { toDMYString } from '../base/dates.ts';
import { texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { UnitItem } from '../core/utils/units.ts';
import keypadTexts from '../ui/unit-quantity/texts.ts';
import { type StockPlace, trackingOf } from './places.ts';

const names = texts({
  takeFrom: ['{0}: which ones?', '{0}: من أيها؟', '{0} : lesquels ?'],
  inWhichState: ['{0}: in which state?', '{0}: بأي حالة؟', '{0} : dans quel état ?'],
  several: ['Several of them …', 'أكثر من واحدة …', 'Plusieurs …'],
  until: ['until {0}', 'حتى {0}', "jusqu'au {0}"],
});

type PlacedItem = UnitItem & { ItemTypeID: number; BatchTrackingModeID: number };

interface GoodsToPlace {
  item: PlacedItem;
  quantity: number;
  /** Those that have room for all of it. */
  places: readonly StockPlace[];
  /** Where goods go both ways, which of them are meant. */
  way?: string | undefined;
}

const SEVERAL = -1;

/** Nothing when the user has left it. */
export async function askPlace<Place extends StockPlace>(
  screen: ScreenController,
  { item, places, quantity, way }: GoodsToPlace & { places: readonly Place[] },
): Promise<Place | 'several' | undefined> {
  const rows = places.map((place, index) => ({ index, ...namesOf(screen, item, place) }));
  const several = { index: SEVERAL, name: screen.text(names.several), more: '' };
  const chosen = await screen.core.showMenuList({
    rows: quantity > 1 ? [...rows, several] : rows,
    valueField: 'index',
    displayField: 'name',
    more: ({ more }) => more,
    title: placeQuestion(screen, item, screen.utils.unitText(item, quantity), way),
  });
  if (!chosen) return undefined;
  return chosen.index === SEVERAL ? 'several' : places[chosen.index];
}

/** With a quantity it asks where that lies. */
export function placeQuestion(screen: ScreenController, item: PlacedItem, quantity = '', way = ''): string {
  const question = trackingOf(item) === 'Status' ? names.inWhichState : names.takeFrom;
  const goods = [quantity, screen.lan(item, 'ItemName')].filter(Boolean).join(' ');
  return [way, screen.text(question, goods)].filter(Boolean).join(' · ');
}

/** A state by its name; a batch or serial by its number, with the state beneath. Both with what lies there. */
function namesOf(
  screen: ScreenController,
  item: PlacedItem,
  place: StockPlace,
): { name: string; more: string } {
  const state = screen.lan(place, 'ItemStatusDesc');
  const isLimited = Number.isFinite(place.ExistQty) && place.ExistQty > 0;
  const held = isLimited ? screen.utils.unitText(item, place.ExistQty) : '';
  if (trackingOf(item) === 'Status') return { name: state, more: held };
  const until = place.ExpiryDate ? screen.text(names.until, toDMYString(place.ExpiryDate)) : '';
  const isLoose = trackingOf(item) === 'Batch' && place.BatchID === 0;
  return {
    name: isLoose ? screen.text(keypadTexts.noBatch) : (place.BatchNumber ?? place.ItemBatch),
    more: [state, until, held].filter(Boolean).join(' · '),
  };
}
