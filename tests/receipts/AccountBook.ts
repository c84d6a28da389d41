/**
 * What documents change, worked out from the rules alone, in hundredths: each has entries in accounts, such as "owed 5 CRD1", "cash 1" or
 * "note A7", and counts for as long as it is valid.
 */
import type { DocumentName } from '../../src/core/product/posting.ts';

export type Entries = Record<string, number>;

interface Written extends DocumentName {
  entries: Entries;
  /** The one that it was saved with, and goes with. */
  along: string | undefined;
  name: string;
  isValid: boolean;
  /** Documents leave the device some days after the company has got them. */
  isHere: boolean;
}

const nameOf = ({ VouNumber, VouTypeID }: DocumentName): string => `${VouTypeID} ${VouNumber}`;

export class AccountBook {
  #documents = new Map<string, Written>();

  write(document: DocumentName, entries: Entries, main: DocumentName): void {
    const { VouNumber, VouTypeID } = document;
    const name = nameOf(document);
    const along = nameOf(main) === name ? undefined : nameOf(main);
    this.#documents.set(name, { VouNumber, VouTypeID, name, entries, along, isValid: true, isHere: true });
  }

  knows(document: DocumentName): boolean {
    return this.#documents.has(nameOf(document));
  }

  /** What the device says of those that it has, and the company of the others. */
  note(documents: readonly (DocumentName & { isValid: boolean })[], cancelled: readonly string[]): void {
    for (const one of this.#documents.values()) {
      one.isHere = false;
      if (cancelled.includes(one.VouNumber)) one.isValid = false;
    }
    for (const { isValid, ...document } of documents)
      Object.assign(this.#documents.get(nameOf(document))!, { isValid, isHere: true });
  }

  valid(): Written[] {
    return [...this.#documents.values()].filter(({ isValid }) => isValid);
  }

  sumOf(account: string): number {
    return this.valid().reduce((sum, { entries }) => sum + (entries[account] ?? 0), 0);
  }

  notes(): [number: string, left: number][] {
    const accounts = new Set(this.valid().flatMap(({ entries }) => Object.keys(entries)));
    return [...accounts]
      .filter((account) => account.startsWith('note '))
      .map((account): [string, number] => [account.slice(5), this.sumOf(account)])
      .filter(([, left]) => left > 0);
  }

  /** All accounts that hold anything, with what follows from them. */
  sums(): Entries {
    const all: Entries = {};
    const add = (account: string, value: number) => {
      all[account] = (all[account] ?? 0) + value;
    };
    for (const { entries } of this.valid()) {
      for (const [account, value] of Object.entries(entries)) {
        add(account, value);
        if (account.startsWith('owed ')) add('all debts', value);
        if (account.startsWith('owed 4 ')) add('unpaid in cash', value);
      }
    }
    return Object.fromEntries(
      Object.entries(all)
        .filter(([, value]) => value !== 0)
        .sort(),
    );
  }

  /** Others that are valid have paid for it, or with what it has left over. */
  isBuiltOn(document: DocumentName): boolean {
    const name = nameOf(document);
    const own = this.valid().filter((one) => one.name === name || one.along === name);
    const begun = own.flatMap(({ entries }) =>
      Object.keys(entries).filter((account) => /^(owed|note) /.test(account) && entries[account]! > 0),
    );
    return this.valid().some((one) => !own.includes(one) && begun.some((account) => one.entries[account]));
  }

  /** Why what was paid for an invoice cannot be taken back. */
  whyPaid(invoice: string): string | undefined {
    const payments = this.valid().filter(({ entries }) => (entries[invoice] ?? 0) < 0);
    if (payments.some(({ entries }) => accountsOf(entries, 'owed ').length > 1))
      return 'InvoicePaidWithOthers';
    return payments.some((payment) => this.isBuiltOn(payment)) ? 'CancelVoucherNotAllowed' : undefined;
  }
}

const accountsOf = (entries: Entries, kind: string): string[] =>
  Object.keys(entries).filter((account) => account.startsWith(kind));

/** `rate` in percent: what is forgiven of what is paid now. */
export function settle(
  owed: readonly { account: string; left: number; rate: number }[],
  money: number,
): { entries: Entries; left: number } {
  let left = money;
  const entries: Entries = {};
  const part = (value: number, rate: number) => Math.floor((value * rate + 50) / 100);
  for (const { account, left: due, rate } of owed) {
    const net = due - part(due, rate);
    const settled = left >= net ? due : left + part(left, rate);
    left -= Math.min(left, net);
    if (settled > 0) entries[account] = -settled;
  }
  return { entries, left };
}
