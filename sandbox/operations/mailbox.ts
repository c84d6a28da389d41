/** What salesmen leave for each other, when they hand something over from device to device. Each message is read once, the oldest first. */
import { type Operations, operations } from '../operation.ts';

/** The operations of each kind of exchange, and the names of what a line tells. */
const KINDS = [
  {
    ...{ send: 'ItemExchangeSend', receive: 'ItemExchangeReceive', cancel: 'ItemExchangeCancel' },
    members: ['ItemID', 'ItemTypeID', 'ItemQty', 'ItemStatusID'],
    texts: [] as string[],
  },
  {
    ...{ send: 'SendExchangeData', receive: 'ReceiveExchangeData', cancel: 'CancelExchangeData' },
    members: [
      ...['CurrencyID', 'PaymentType', 'PaymentNumber', 'TransferredPaymentValue', 'BankID', 'BankBranchID'],
      ...['BankAccountID', 'CheckDueDate', 'CreditCardTypeID', 'VoucherType', 'VoucherNumber'],
      ...['CommissionRatio', 'CommissionValue'],
    ],
    texts: ['PaymentNumber', 'CheckDueDate', 'VoucherNumber'],
  },
];

/** A device asks these without saying whose it is. */
export const MAILBOX = KINDS.flatMap(({ cancel, receive, send }) => [send, receive, cancel]);

export default operations(() => Object.assign({}, ...KINDS.map(mailbox)));

function mailbox({ cancel, members, receive, send, texts }: (typeof KINDS)[number]): Operations {
  const waiting = new Map<string, string[]>();
  const boxOf = (from = '', to = ''): string[] => {
    const key = `${from} ${to}`;
    const box = waiting.get(key) ?? [];
    waiting.set(key, box);
    return box;
  };
  return {
    [send]: (fields) => {
      const { receiverid, senderid } = fields;
      const names = [1, 2, 3, 4].map((n) => fields[`senderdesclan${n}`] ?? '');
      const from = ['storeid', 'hhuserid', 'vanid', 'routeid'].map((name) => fields[name] ?? '');
      const values = fields.exchangevalue ? fields.exchangevalue.split(',') : [];
      const lines = Array.from({ length: values.length / members.length }, (_, line) =>
        Object.fromEntries(
          members.map((name, index) => {
            const value = values[line * members.length + index]!;
            return [name, texts.includes(name) ? value : Number(value)];
          }),
        ),
      );
      const head = [
        0,
        0,
        senderid,
        receiverid,
        ...from,
        ...names,
        fields.optypeid ?? '0',
        fields.exchuniqueid,
      ];
      boxOf(senderid, receiverid).push([...head, `data:${JSON.stringify(lines)}`].join());
      return { success: true };
    },
    [receive]: ({ receiverid, senderid }) => new Response(boxOf(senderid, receiverid).shift() ?? ''),
    [cancel]: ({ receiverid, senderid }) => {
      boxOf(senderid, receiverid).length = 0;
      return { success: true };
    },
  };
}
