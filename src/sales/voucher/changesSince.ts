/**
 * What has become of an open voucher when the company's data were renewed under it. Who entered it is told once what is not as he saw
 * it: nothing leaves it and no price changes without a word.
 */
import { messages, texts } from '../../base/translations.ts';
import type { Line } from '../model/lines.ts';
import { isReplaceable } from '../model/save/replaceEdited.ts';
import { isOverVan, keepsToVan } from '../model/vanLimits.ts';
import { lastingChecks } from './opening.ts';
import type { VoucherScreen } from './VoucherScreen.ts';
import { vanText } from './wayToSummary.ts';

messages({
  ChangedMeanwhile: [
    'Something has changed for {0}\n{1}',
    'حدث تغيير يخص {0}\n{1}',
    'Il y a du nouveau pour {0}\n{1}',
  ],
  PromotionsChanged: ['The promotions have changed', 'تغيرت العروض', 'Les promotions ont changé'],
  CustomerNotInData: [
    '{0} is no longer in your data',
    'لم يعد {0} ضمن بياناتك',
    "{0} n'est plus dans vos données",
  ],
  'CustomerNotInData.more': [
    'What you have entered is still here. Ask your company before you save it.',
    'ما أدخلته ما زال هنا. اسأل شركتك قبل حفظه.',
    "Votre saisie est toujours là. Demandez à l'entreprise avant d'enregistrer.",
  ],
});
export const changeTexts = texts({
  type: ['{0} instead of {1}', '{0} بدلًا من {1}', '{0} au lieu de {1}'],
  price: ['{0}: {1} instead of {2}', '{0}: {1} بدلًا من {2}', '{0} : {1} au lieu de {2}'],
});

/** A line on which something is entered, as he saw it. */
interface SeenLine {
  name: string;
  /** What the line came to by itself; nothing without a price. */
  value?: number | undefined;
  isOverVan: boolean;
}
/** By the items' ids. */
export type SeenLines = Readonly<Record<number, SeenLine>>;

type Shown = Pick<VoucherScreen, 'core' | 'voucher'>;
export const seenLines = (screen: Shown): SeenLines =>
  Object.fromEntries(screen.voucher.entered.map((line) => [line.ItemID, seen(screen, line)]));

const seen = ({ core, voucher }: Shown, line: Line): SeenLine => ({
  name: core.lan(line, 'ItemName'),
  value: voucher.valueAlone(line),
  isOverVan: keepsToVan(voucher) && isOverVan(line),
});

/** Takes off the voucher what nobody can buy any more, and answers what has changed for the user. */
export function changesSince(screen: VoucherScreen, before: SeenLines): string[] {
  const { utils, voucher } = screen;
  const gone: string[] = [];
  const changes: string[] = [];
  for (const [id, { name, value, ...was }] of Object.entries(before)) {
    const line = voucher.line(Number(id));
    const now = line && seen(screen, line);
    if (!now || (value !== undefined && now.value === undefined)) {
      if (line) voucher.clear(line);
      gone.push(name);
      continue;
    }
    if (now.value !== value)
      changes.push(
        screen.text(
          changeTexts.price,
          name,
          ...[now.value, value].map((one) => utils.moneyText(Math.abs(one ?? 0))),
        ),
      );
    if (now.isOverVan && !was.isOverVan) changes.push(vanText(screen, line!));
  }
  return gone.length > 0 ? [screen.text('OrderedItemsGone', utils.series(gone)), ...changes] : changes;
}

export async function tellChanges(screen: VoucherScreen, changes: readonly string[]): Promise<void> {
  const { asker, core, customerData, data, voucher } = screen;
  const { edited } = voucher.header;
  const isSent = edited && !(await data.transaction((tx) => isReplaceable(tx, edited)));
  const objections = lastingChecks.flatMap((check) => check(screen) ?? []);
  const open = objections.filter(({ approval }) => !approval || !asker.approvals.get(approval));
  const all = [
    ...open.map(({ message, params = [] }) => screen.text(message, ...params)),
    ...(isSent ? [screen.text('VoucherNotEditable')] : []),
    ...changes,
  ];
  if (all.length > 0)
    await core.showMessage('ChangedMeanwhile', [core.lan(customerData, 'CustomerDesc'), all.join('\n')]);
}
