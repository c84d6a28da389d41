/** A supervisor compares what is in the vans with the company's books: some figures the company tells, the others she counts and types. */
import { toTolkaString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { decimal } from '../../data/tables/table.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { CheckController } from '../checks/CheckController.ts';
import { lookUp } from '../checks/lookUp.ts';
import { readSalesmen } from '../salesmen/queries.ts';
import texts from './texts.ts';
import {
  type AuditedSalesman,
  type FigureName,
  type Figures,
  figures,
  type KeptAudit,
  VanAudit,
} from './VanAudit.ts';

interface Kept {
  salesmen: readonly KeptAudit[];
}

/** The value of `VanAuditMode` with which an audit is final. */
const ONCE = 1;
/** The value of `UserCanEditSurveyProcess` with which answers stay as they were saved. */
const NEVER = 0;

const toldFigures = { CashOnHand: decimal.null, Outstanding: decimal.null, VanStock: decimal.null };
const counted = figures.filter(({ isTold }) => !isTold);
/** On the keypad they stand side by side. */
const shortNames: Partial<Record<FigureName, Text>> = {
  UDOutstanding: texts.notBanked,
  NotLoadedInv: texts.notLoaded,
  Damaged: texts.damaged,
};

export class VanAuditSalesmanController extends CheckController<Kept> {
  readonly record = 'VanAudit';
  readonly leaving = 'CancelVanAudit';
  audit!: VanAudit;
  /** Whose van is looked at. */
  salesman!: AuditedSalesman;

  readonly keypad = new UnitQuantity<AuditedSalesman>(this, {
    fieldList: counted.map(({ name }) => ({
      fieldName: name,
      fieldType: 'money' as const,
      title: shortNames[name] ?? texts[name],
      confirm: (salesman: AuditedSalesman, value: number) => {
        this.#enter(salesman, { [name]: value });
        return true;
      },
    })),
    title: (salesman) => this.lan(salesman, 'SupervisorOwnerDesc'),
    showNextRecord: (salesman, step, fieldName) => this.#showNext(salesman, step, fieldName as FigureName),
  });

  get kept(): Kept {
    return { salesmen: this.audit.kept };
  }

  async offer(kept?: Kept): Promise<unknown> {
    const salesmen = await this.data.transaction(readSalesmen);
    if (salesmen.length === 0) return this.refuse('NoResult');
    const saved = await this.foundToday(...figures.map(({ record }) => record));
    this.audit = new VanAudit(salesmen, saved, kept?.salesmen);
    return this.openPage({ name: 'salesmen' });
  }

  /** What was counted today, and the company wants to keep. */
  isLocked({ isSaved }: AuditedSalesman): boolean {
    const { tolka } = this;
    return (
      isSaved &&
      (tolka.getSetting('VanAuditMode', -1) === ONCE ||
        tolka.getSetting('UserCanEditSurveyProcess', -1) === NEVER)
    );
  }

  onItemListItemTap({ record }: Pick<RecordTap<AuditedSalesman>, 'record'>): void {
    this.salesman = record;
    this.openPage({ name: 'audit', titlebar: this.#titleOf(record) });
  }

  #titleOf(salesman: AuditedSalesman) {
    return { title: this.lan(salesman, 'SupervisorOwnerDesc') };
  }

  /** Whoever confirms a figure is asked for the next one that is missing. */
  async onAuditCheckLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const { keypad, salesman } = this;
    const isTyping = keypad.itemRecord !== undefined;
    let figure = counted.find(({ name }) => name === key);
    while (figure && this.salesman === salesman && !this.isLocked(salesman)) {
      const isShown = await keypad.show(salesman, figure.name);
      if (!isShown || isTyping || !(await keypad.closed)) return;
      figure = counted.find(({ name }) => salesman[name] === null);
    }
  }

  /** The same figure of the next salesman, whose page is shown with it. */
  async #showNext(salesman: AuditedSalesman, step: 1 | -1, figure: FigureName): Promise<void> {
    const open = this.audit.salesmen.filter((one) => !this.isLocked(one));
    const next = open[open.indexOf(salesman) + step];
    if (!next || !(await this.keypad.show(next, figure))) return;
    this.salesman = next;
    this.titlebar = this.#titleOf(next);
  }

  #enter(salesman: AuditedSalesman, found: Partial<Figures>): void {
    this.audit.enter(salesman, found, toTolkaString(this.core.getDate()));
    this.unsaved.keep();
  }

  async onFootTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'Refresh') await this.onRefreshButtonTap();
    else if (key === 'done') await this.closePage();
    else await this.onConfirmButtonTap();
  }

  /** What the company knows of his van now. */
  async onRefreshButtonTap(): Promise<void> {
    const { app, core, salesman } = this;
    const answer = await lookUp(app, 'SurveyVanAudit', { ownerId: salesman.SupervisorOwnerID });
    if (!answer) return;
    const [told] = asRows({ columns: toldFigures }, answer.data, []);
    if (!told) return core.showMessage('NoVanAudit', [this.lan(salesman, 'SupervisorOwnerDesc')]);
    this.#enter(salesman, told);
  }

  async onConfirmButtonTap(): Promise<void> {
    const { audit, record } = this;
    await this.save({
      results: audit.results,
      finished: audit.isComplete ? [record] : [],
      total: this.text(texts.ofAll, audit.audited.length, audit.salesmen.length),
    });
  }
}
