/**
 * What a supervisor finds in the vans of her salesmen: seven figures for each. It knows no screen:
 *
 *   const audit = new VanAudit(salesmen, today);
 *   audit.enter(sami, { Damaged: 45 });
 *   audit.results; // of those that have changed, a result for each figure
 */
import type { SupervisorOwner } from '../../data/tables/accessCards.ts';
import type { RecordName } from '../checks/recordTypes.ts';
import type { FoundToday, NewResult } from '../checks/results.ts';

export type FigureName =
  'CashOnHand' | 'UDOutstanding' | 'VanStock' | 'NotLoadedInv' | 'Outstanding' | 'Damaged' | 'CreditNote';

/** In the order in which the company gets them. It tells some itself, the others are counted. */
export const figures: readonly { name: FigureName; record: RecordName; isTold: boolean }[] = [
  { name: 'CashOnHand', record: 'VanAuditCash', isTold: true },
  { name: 'UDOutstanding', record: 'VanAuditUD', isTold: false },
  { name: 'VanStock', record: 'VanAuditStock', isTold: true },
  { name: 'NotLoadedInv', record: 'VanAuditPendingLoadInvoices', isTold: false },
  { name: 'Outstanding', record: 'VanAuditOutstandingInvoice', isTold: true },
  { name: 'Damaged', record: 'VanAuditDamagedExpired', isTold: false },
  { name: 'CreditNote', record: 'VanAuditCreditNotes', isTold: false },
];

/** Null is a figure that nobody has told or counted. */
export type Figures = Record<FigureName, number | null>;
const UNKNOWN = Object.fromEntries(figures.map(({ name }) => [name, null])) as Figures;

export interface AuditedSalesman extends SupervisorOwner, Figures {
  /** He was audited earlier today. */
  isSaved: boolean;
  /** When a figure was last changed here. */
  changedAt?: string | undefined;
}

/** What outlives a killed app. */
export type KeptAudit = Partial<Figures> & { id: number; changedAt: string };

export class VanAudit {
  readonly salesmen: readonly AuditedSalesman[];

  constructor(
    salesmen: readonly SupervisorOwner[],
    saved: readonly FoundToday[] = [],
    kept: readonly KeptAudit[] = [],
  ) {
    this.salesmen = salesmen.map((salesman) => {
      const { SupervisorOwnerID } = salesman;
      const found = saved.filter(({ MainEntityValue }) => MainEntityValue === SupervisorOwnerID);
      const { id: _, ...entered } = kept.find(({ id }) => id === SupervisorOwnerID) ?? {};
      const audited: AuditedSalesman = { ...salesman, ...UNKNOWN, isSaved: found.length > 0 };
      for (const { name, record } of figures)
        audited[name] = found.find((result) => result.record === record)?.CustomNumeric1 ?? null;
      return Object.assign(audited, entered);
    });
  }

  enter(salesman: AuditedSalesman, found: Partial<Figures>, changedAt: string): void {
    Object.assign(salesman, found, { changedAt });
  }

  isAudited({ changedAt, isSaved }: AuditedSalesman): boolean {
    return isSaved || changedAt !== undefined;
  }
  get audited(): readonly AuditedSalesman[] {
    return this.salesmen.filter((salesman) => this.isAudited(salesman));
  }
  get changed(): readonly AuditedSalesman[] {
    return this.salesmen.filter(({ changedAt }) => changedAt);
  }
  get isComplete(): boolean {
    return this.audited.length === this.salesmen.length;
  }

  get results(): readonly NewResult[] {
    return this.changed.flatMap((salesman) =>
      figures.map(({ name, record }) => ({
        record,
        MainEntityValue: salesman.SupervisorOwnerID,
        CustomNumeric1: salesman[name],
        SurveyBatchDate: salesman.changedAt!,
      })),
    );
  }

  get kept(): readonly KeptAudit[] {
    return this.changed.map((salesman) => ({
      id: salesman.SupervisorOwnerID,
      changedAt: salesman.changedAt!,
      ...Object.fromEntries(figures.map(({ name }) => [name, salesman[name]])),
    }));
  }
}
