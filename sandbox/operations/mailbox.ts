/** What salesmen leave for each other, when they hand something over from device to device. Each message is read once, the oldest first. */
import { type Fields, type Operations, operations } from '../operation.ts';

/** The operations of each kind of exchange, and the names of what a line tells. */
const KINDS = [
  {
    send: 'ItemExchangeSend',
    receive: 'ItemExchangeReceive',
    cancel: 'ItemExchangeCancel',
    members: ['ItemID', 'ItemTypeID', 'ItemQty', 'ItemStatusID'],
    texts: [] as string[],
    /** Whether a state is named by whoever asks for letters. */
    hasState: true,
    /** Whether the values of a line are known by their names, and not by their order. */
    isNamed: false,
  },
  {
    send: 'SendExchangeData',
    receive: 'ReceiveExchangeData',
    cancel: 'CancelExchangeData',
    members: [
      'CurrencyID',
      'PaymentType',
      'PaymentNumber',
      'TransferredPaymentValue',
      'BankID',
      'BankBranchID',
      'BankAccountID',
      'CheckDueDate',
      'CreditCardTypeID',
      'VoucherType',
      'VoucherNumber',
      'CommissionRatio',
      'CommissionValue',
    ],
    texts: ['PaymentNumber', 'CheckDueDate', 'VoucherNumber'],
    hasState: false,
    isNamed: true,
  },
];
type Kind = (typeof KINDS)[number];

/** A device asks these without saying whose it is. */
export const MAILBOX = KINDS.flatMap(({ cancel, receive, send }) => [send, receive, cancel]);

export interface Letter {
  /** Its store, user, van and route, and the names of him who gives. */
  from: readonly (string | number | undefined)[];
  state: number;
  id: string;
  lines: readonly object[];
}

/** The letters of one kind, by who has written them to whom. */
export class Post {
  readonly #waiting = new Map<string, Letter[]>();

  box(from: number, to: number): Letter[] {
    const key = `${from} ${to}`;
    const box = this.#waiting.get(key) ?? [];
    this.#waiting.set(key, box);
    return box;
  }
}

export default operations(({ colleague }) =>
  Object.assign(
    {},
    ...KINDS.map((kind) => {
      const post = new Post();
      const isMoney = kind.send === 'SendExchangeData';
      return mailbox(kind, post, async (from, to) => {
        if (isMoney && from === colleague.id) await colleague.turn(post, to);
      });
    }),
  ),
);

function mailbox(
  { cancel, hasState, isNamed, members, receive, send, texts }: Kind,
  post: Post,
  /** Before somebody looks for letters. */
  asked: (from: number, to: number) => Promise<void>,
): Operations {
  const parties = ({ receiverid, senderid }: Fields) => [Number(senderid), Number(receiverid)] as const;
  const isAsked = (fields: Fields) => 'optypeid' in fields === hasState;
  return {
    [send]: (fields) => {
      const names = [1, 2, 3, 4].map((n) => fields[`senderdesclan${n}`] ?? '');
      const values = fields.exchangevalue ? fields.exchangevalue.split(',') : [];
      const lines = Array.from({ length: values.length / members.length }, (_, line) =>
        Object.fromEntries(
          members.map((name, index) => {
            const value = values[line * members.length + index]!;
            return [name, texts.includes(name) ? value : Number(value)];
          }),
        ),
      );
      post.box(...parties(fields)).push({
        from: [...['storeid', 'hhuserid', 'vanid', 'routeid'].map((name) => fields[name]), ...names],
        state: Number(fields.optypeid ?? 0),
        id: fields.exchuniqueid ?? '',
        lines,
      });
      return { success: true };
    },
    [receive]: async (fields) => {
      if (!isAsked(fields)) return new Response('', { status: 400 });
      const [from, to] = parties(fields);
      await asked(from, to);
      const letter = post.box(from, to).shift();
      if (!letter) return new Response('');
      const head = [0, 0, from, to, ...letter.from, letter.state, letter.id];
      const told = isNamed ? members.toSorted() : members;
      return new Response([...head, `data:${JSON.stringify(letter.lines, told)}`].join());
    },
    [cancel]: (fields) => {
      if (!isAsked(fields)) return new Response('', { status: 400 });
      post.box(...parties(fields)).length = 0;
      return { success: true };
    },
  };
}
