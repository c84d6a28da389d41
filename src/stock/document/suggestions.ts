/** How much to load of an item, as the company would have it: its least and its most on the van, its template, and what the target of the month still wants. */
import type { App } from '../../app.ts';
import { agree } from '../../ui/asking/agree.ts';
import type { UnitQuantityConfig } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { isBelowMaximum, isMinimumHeld } from './limits.ts';
import type { StockDocumentController } from './StockDocumentController.ts';
import type { StockLine } from './stockKinds.ts';
import texts from './texts.ts';

/** The values of `SRUseTemplate`: a request begins with the template, as it is or less what is there already. */
const Template = { whole: 1, rest: 2 };
const templateMode = ({ tolka }: App): number => tolka.getSetting('SRUseTemplate', 0);

/** What a new request begins with. */
export function fromTemplate(screen: StockDocumentController, line: StockLine): number {
  const mode = templateMode(screen.app);
  if (mode === Template.whole) return line.SugVanQty;
  const onTheWay = screen.van.onTheWay.get(line.ItemID) ?? 0;
  return mode === Template.rest ? Math.max(0, line.SugVanQty - line.VanQty - onTheWay) : 0;
}

/** What should have been sold by today, less what was, and what the van holds for it. */
function targetQty({ tolka }: App, { AchievedQty, TargetQty, VanQty }: StockLine): number {
  if (TargetQty <= 0) return 0;
  const share = tolka.GetWorkingDaysTillToday() / Math.max(1, tolka.GetWorkingDaysInMonth());
  return Math.max(0, Math.trunc(share * TargetQty) - AchievedQty - VanQty);
}

function fromTarget(app: App, line: StockLine): number {
  const target = targetQty(app, line);
  return templateMode(app) === Template.rest ? Math.max(0, target - line.VanQty) : target;
}

/** So much more, in the lots in which it is ordered and loaded, and the van holds its minimum. */
export function missingQty({ utils }: App, line: StockLine): number {
  const { MinOrderQty, MinQty, VanQty } = line;
  const missing = Math.max(0, MinQty - VanQty);
  const lot = Math.max(1, MinOrderQty);
  let quantity = Math.ceil(missing / lot) * lot;
  while (!utils.checkEnforceMinUnitPolicy(line, quantity, 'Load')) quantity += lot;
  return quantity;
}

/** Keys beside the digits, for those that an item has. */
export const suggestionKeys = (
  screen: StockDocumentController,
): Pick<UnitQuantityConfig<StockLine>, 'keys' | 'onUnitQuantityTap'> => {
  const { app, utils } = screen;
  const quantities = (line: StockLine) =>
    ({
      MinQty: line.MinQty > line.VanQty ? line.MinQty : 0,
      MaxQty: line.MaxQty > line.VanQty ? line.MaxQty : 0,
      SugVan: line.SugVanQty,
      SugTarget: fromTarget(app, line),
    }) as const;
  type Key = keyof ReturnType<typeof quantities>;
  return {
    keys: (line) =>
      Object.entries(quantities(line))
        .filter(([, quantity]) => quantity > 0)
        .map(([key, quantity]) => ({
          key,
          text: screen.text(texts[key as Key], utils.unitText(line, quantity)),
          isPressed: line.ItemQty === quantity,
          replaces: true,
        })),
    onUnitQuantityTap: async (key, line) => {
      const value = quantities(line)[key as Key];
      const entry = { app, line, value, vou: screen.vou };
      // The template is weighed where a typed quantity would not be.
      const checks = key === 'SugVan' ? [isMinimumHeld, isBelowMaximum] : [];
      if (await agree(checks, entry, screen.asker)) await screen.confirmItemQty(line, value);
    },
  };
};
