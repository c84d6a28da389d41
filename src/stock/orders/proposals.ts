/** How much to load of an item, as others would have it: her salesman, the limits of his van, his target. For one item, or for all that are listed. */
import type { Text } from '../../base/translations.ts';
import type { OrderLine } from './readOrder.ts';
import type { TeamOrderController } from './TeamOrderController.ts';
import texts from './texts.ts';

interface Proposal {
  key: string;
  /** On the keypad, with the quantity; and for all items. */
  text: Text;
  name: Text;
  quantity: (line: OrderLine) => number;
  /** It says for this item what no other one says. */
  isOwn?: (line: OrderLine) => boolean;
}

const asAsked: Proposal = {
  key: 'SRQty',
  text: texts.asAsked,
  name: texts.allAsked,
  quantity: ({ OwnerSRQty }) => OwnerSRQty,
};
/** An order that came back is another one than he has asked for. */
const asOrdered: Proposal = { ...asAsked, text: texts.asOrdered, name: texts.allOrdered };

const others: readonly Proposal[] = [
  {
    key: 'MinVanQty',
    text: texts.toMinimum,
    name: texts.allToMinimum,
    quantity: ({ OwnerVanMinQty, OwnerVanQty }) => OwnerVanMinQty - OwnerVanQty,
  },
  {
    key: 'MinLoadQty',
    text: texts.toMinimumSoon,
    name: texts.allToMinimumSoon,
    quantity: ({ OwnerReservedQty, OwnerVanMinQty, OwnerVanQty }) =>
      OwnerVanMinQty - OwnerVanQty - OwnerReservedQty,
    isOwn: ({ OwnerReservedQty }) => OwnerReservedQty > 0,
  },
  {
    key: 'MaxVanQty',
    text: texts.toMaximum,
    name: texts.allToMaximum,
    quantity: ({ OwnerVanLimitQty, OwnerVanQty }) =>
      OwnerVanLimitQty < 0 ? 0 : OwnerVanLimitQty - OwnerVanQty,
  },
  {
    key: 'TargetQty',
    text: texts.target,
    name: texts.allTarget,
    quantity: ({ TodayTargetQty }) => TodayTargetQty,
  },
  { key: 'TemplateQty', text: texts.usual, name: texts.allUsual, quantity: ({ SRTemp }) => SRTemp },
];

export const proposals: readonly Proposal[] = [asAsked, ...others];
const proposalsOn = ({ kind }: TeamOrderController): readonly Proposal[] =>
  kind.isBack ? [asOrdered, ...others] : proposals;

export const proposalKeys = (screen: TeamOrderController, line: OrderLine) =>
  proposalsOn(screen)
    .filter(({ isOwn }) => isOwn?.(line) ?? true)
    .map(({ key, quantity, text }) => ({ key, text, value: quantity(line) }))
    .filter(({ value }) => value > 0 && value <= line.MostQty)
    .map(({ key, text, value }) => ({
      key,
      text: screen.text(text, screen.utils.unitText(line, value)),
      isPressed: line.ItemQty === value,
      replaces: true as const,
    }));

/** Of all that is listed. What the warehouse lacks stays as it was, and is told. */
export async function copyProposals(screen: TeamOrderController, anchor: Element | undefined): Promise<void> {
  const { core, items, order } = screen;
  const chosen = await core.showMenuList({
    anchor,
    rows: proposalsOn(screen).map(({ key, name }) => ({ key, name: screen.text(name) })),
    valueField: 'key',
    displayField: 'name',
    title: screen.text(texts.copy),
  });
  const proposal = proposals.find(({ key }) => key === chosen?.key);
  if (!proposal) return;
  const { left, taken } = order.takeOver(items.meant, proposal.quantity);
  if (left > 0) await core.showMessage('NotAllCopied', [left]);
  else core.tell('CopiedItems', [taken]);
}
