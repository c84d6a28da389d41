/**
 * A check of a customer's shop. Its row in `shopChecks.ts` says what it demands and leaves behind; a screen adds what is looked at:
 *
 *   export class PricingController extends ShopCheckController<KeptPrices> {
 *     readonly code = 'PRICING';
 *     async offer(kept?: KeptPrices) { this.check = new PriceCheck(await this.readItems(), kept); … }
 *     get kept() { return this.check.kept; }
 *     confirm = () => this.save({ total: …, write: (tx, save, { vou, CustomerID, madeBy }) => … });
 *   }
 *
 * Opened with the name of a saved check, it corrects that: the check keeps its number, its customer, its visit and its date, and gets new rows.
 */
import { toDateTolkaString } from '../base/dates.ts';
import { messages, texts } from '../base/translations.ts';
import type { NumberedVoucher } from '../core/numbering/numbering.ts';
import type { Right } from '../core/product/privileges.ts';
import { type DocumentSave, madeInVisit } from '../core/product/saveDocument.ts';
import { ScreenController } from '../core/screens/ScreenController.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { Item } from '../data/tables/items.ts';
import { confirmDocument, type DocumentPlan, type NumberedDocument } from '../documents/confirmDocument.ts';
import type { ScreenAction } from '../documents/MoreKeys.ts';
import { whyClosed } from '../documents/saved/whyClosed.ts';
import { SHOP_ITEMS } from '../documents/shop.ts';
import { UnsavedWork } from '../documents/UnsavedWork.ts';
import { agree } from '../ui/asking/agree.ts';
import { UserAsker } from '../ui/asking/UserAsker.ts';
import { opening } from './opening.ts';
import {
  type CorrectedCheck,
  type SavedCheck,
  type SavedLine,
  type ShopCheckCode,
  shopCheckOf,
} from './shopChecks.ts';

const words = texts({ note: ['Note', 'ملاحظة', 'Note'] });

messages({
  FormerItemsStay: [
    '{0|1 saved item is|# saved items are} no longer in the lists of your company',
    'حذفت الشركة {0|صنفًا واحدًا|صنفين|# أصناف|# صنفًا|# صنف} من قائمتها بعد الحفظ',
    "{0|# article enregistré n'est plus|# articles enregistrés ne sont plus} dans les listes de votre entreprise",
  ],
  'FormerItemsStay.more': [
    'What you saved about that stays as it is.',
    'يبقى ما حفظته عن ذلك كما هو.',
    'Ce que vous avez enregistré à ce sujet reste tel quel.',
  ],
  TodaysCheckIsSent: [
    "The company has today's check already",
    'وصل فحص اليوم إلى الشركة بالفعل',
    "L'entreprise a déjà le contrôle d'aujourd'hui",
  ],
  'TodaysCheckIsSent.more': [
    'What you have entered becomes a check of its own. Save it once more.',
    'ما أدخلته يصبح فحصًا مستقلًا. احفظه مرة أخرى.',
    'Ce que vous avez saisi devient un contrôle à part. Enregistrez-le encore une fois.',
  ],
});

const PICTURES = sql<SavedLine, [type: number, number: string]>`
  SELECT ItemID, ItemBatch FROM bfruMerchPictures WHERE VoucherType = ? AND VoucherNumber = ?`;

interface CheckPlan<Facts extends object>
  extends Pick<DocumentPlan<Facts>, 'checks' | 'facts' | 'follow' | 'isSigned' | 'signedFor' | 'total'> {
  write: (
    tx: Transaction,
    save: DocumentSave,
    check: SavedCheck & Pick<NumberedDocument, 'signed'>,
  ) => Promise<unknown>;
}

export abstract class ShopCheckController<
  Kept extends object,
  Config extends object = object,
> extends ScreenController<Config> {
  abstract readonly code: ShopCheckCode;
  /** What is entered, as plain data. */
  abstract get kept(): Kept;
  /** Shows what can be looked at, with what a killed app has left; refuses where there is nothing. */
  abstract offer(kept: Kept | undefined): Promise<unknown>;

  readonly asker = new UserAsker(this.app);
  /** Whose shop it is. */
  CustomerID = 0;
  note = '';
  /** Where it holds goods of one alone: it has a series of numbers of its own. */
  lineOfBusiness: number | null = null;
  /** The saved check that is corrected. */
  corrected: CorrectedCheck | undefined;

  readonly unsaved = new UnsavedWork(this, {
    entered: (): { goods: Kept; note: string } => ({ goods: this.kept, note: this.note }),
    isMissed: (isChanged) => isChanged || shopCheckOf(this.code).asksAlways === true,
    question: () => shopCheckOf(this.code).leaving,
  });

  right = (): Right => (this.#correctedName ? { changes: [this.code] } : { makes: [this.code] });

  /** Type and number, as the screen was opened with them. */
  get #correctedName(): [type: number, number: string] | undefined {
    const number = this.#numberIn(this.config);
    const { name } = shopCheckOf(this.code).corrections ?? {};
    return number ? [Number((this.config as Record<string, unknown>)[`${name}Type`]), number] : undefined;
  }

  #numberIn(config: Config): string | undefined {
    const { name } = shopCheckOf(this.code).corrections ?? {};
    const number = (config as Record<string, unknown>)[`${name}Number`];
    return number ? String(number) : undefined;
  }

  async initPanel(): Promise<unknown> {
    if (this.tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    // Nobody enters what cannot be saved.
    const numbered = await this.#nextNumber();
    if (!numbered.ok) return this.refuse(numbered.message);
    const name = this.#correctedName;
    if (name) {
      this.corrected = await this.data.transaction((tx) => this.#readCorrected(tx));
      if (!this.corrected) {
        await this.unsaved.forget();
        return this.refuse(...(await whyClosed(this.app, { VouTypeID: name[0], VouNumber: name[1] })));
      }
    }
    this.CustomerID = this.corrected?.CustomerID ?? this.core.getIntSetting('VisitCustomerID', 0);
    if (this.CustomerID === 0) return this.refuse('notAtCustomer');
    const kept = this.unsaved.takeUp();
    // Who has allowed it then has allowed its correction.
    if (!this.corrected) {
      const { app, asker, code, CustomerID } = this;
      const begun = { app, code, customer: { CustomerID }, vou: numbered.vou };
      if (!(await agree(opening, begun, asker))) return this.refuse();
      this.corrected = await this.#todaysOwn();
      if (this.corrected && !(await this.tolka.getVouPri(this.code, this.tolka.VouPrivilegEdit)))
        return this.refuse('NoPrivilegeToAccess');
    }
    this.note = kept?.note ?? this.corrected?.note ?? '';
    if (!this.isInShop) await this.#nameShop();
    const offered = await this.offer(kept?.goods);
    const former = this.corrected ? await this.data.transaction((tx) => this.#formerItems(tx)) : 0;
    if (former > 0) await this.core.showMessage('FormerItemsStay', [former]);
    return offered;
  }

  /** Whether a saved row can be looked at here. Of what the company has dropped since there may be nothing left to show. */
  protected isShown(_: SavedLine): boolean {
    return true;
  }
  #isShown = (row: SavedLine): boolean => typeof row.ItemID !== 'number' || this.isShown(row);

  async #formerItems(tx: Transaction): Promise<number> {
    const { number, type } = this.corrected!;
    const former = new Set<SavedLine['ItemID']>();
    for (const [, rows] of shopCheckOf(this.code).corrections!.rows)
      for (const row of await tx.getData(rows, type, number)) if (!this.#isShown(row)) former.add(row.ItemID);
    return former.size;
  }

  /** One check is asked for while another one is open here: nobody may take that for it. */
  async refreshPanel(config: Config): Promise<void> {
    const [asked, own] = [this.#numberIn(config), this.#numberIn(this.config)];
    if (asked !== own && asked !== this.corrected?.number) await this.core.showMessage('closeOpenPanel');
  }

  /** Another shop than the one that the title bar names by itself. */
  async #nameShop(): Promise<void> {
    const customer = await this.data.transaction((tx) => this.tolka.getCustomer(tx, this.CustomerID));
    if (customer) this.titlebar = { ...this.titlebar, subtitle: this.lan(customer, 'CustomerDesc') };
  }

  /** Nothing as soon as an upload has taken it. */
  #readCorrected(tx: Transaction): Promise<CorrectedCheck | undefined> {
    const { corrected } = this;
    const name = corrected ? ([corrected.type, corrected.number] as const) : this.#correctedName!;
    return tx.getRecord(shopCheckOf(this.code).corrections!.header, ...name);
  }

  /** Where the company wants one a day. */
  async #todaysOwn(): Promise<CorrectedCheck | undefined> {
    const { corrections, onceADay } = shopCheckOf(this.code);
    if (!corrections || !onceADay || this.tolka.getSetting(...onceADay) !== 1) return undefined;
    const today = toDateTolkaString(this.core.getDate()).slice(0, 8);
    return this.data.transaction((tx) => tx.getRecord(corrections.latest, this.CustomerID, today));
  }

  readItems(): Promise<readonly Item[]> {
    return this.core.busy('LoadingItem', () => this.data.transaction((tx) => tx.getKept(SHOP_ITEMS)));
  }

  async askNote(): Promise<void> {
    const answer = await this.tolka.showMoreInfo({ labelTitle: words.note, Notes: this.note });
    if (!answer) return;
    this.note = answer.Notes ?? '';
    this.unsaved.keep();
  }

  /** Whether he stands in the shop that the check is about. Of others he only puts right what he has noted there. */
  get isInShop(): boolean {
    return this.CustomerID === this.core.getIntSetting('VisitCustomerID', 0);
  }

  /** Today's check was opened again, and the company has got it since: what is entered goes on as another one. */
  async #goesOnAnew(): Promise<boolean> {
    const { core, corrected, data, kept } = this;
    if (!corrected || this.#correctedName || (await data.transaction((tx) => this.#readCorrected(tx))))
      return false;
    this.corrected = undefined;
    await this.offer(kept);
    await core.showMessage('TodaysCheckIsSent');
    return true;
  }

  protected async save<Facts extends object>({ write, ...plan }: CheckPlan<Facts>): Promise<void> {
    if (await this.#goesOnAnew()) return;
    const { asker, code, corrected, CustomerID, isInShop } = this;
    const { menuCode, question } = shopCheckOf(code);
    const vou = await this.#number();
    if (!vou) return;
    await confirmDocument<Facts>(this, {
      ...plan,
      vou,
      asker,
      menuCode: isInShop ? menuCode : undefined,
      isEdit: corrected !== undefined,
      question: { message: question, params: [plan.total()] },
      write: async (tx, save, { signed, vou }) => {
        const made = corrected
          ? await this.#makeRoom(tx, save)
          : { date: save.date, fiscDate: save.fiscDate, madeBy: madeInVisit(save) };
        const check = { ...made, vou, CustomerID };
        await write(tx, save, { ...check, signed });
        // Whoever had to allow that today's check is opened again.
        if (corrected)
          await asker.approvals.save(tx, { type: vou.VouTypeID, number: vou.VouNumber, date: save.date });
        await this.#tellOfWork(tx, save, check);
      },
    });
  }

  /** The log, wherever he is; and the customer's stamp, where he has worked there: leaving him asks for this no more. */
  async #tellOfWork(tx: Transaction, save: DocumentSave, check: SavedCheck): Promise<void> {
    const { isLoggedOnce, log, stamp } = shopCheckOf(this.code);
    const isNew = !this.corrected;
    if (isNew || !isLoggedOnce) await save.demand(log(this.action, tx, { ...check, date: save.date, isNew }));
    // A check of this visit has its stamp, by which a cancellation knows it.
    const isOfThisVisit = check.madeBy.VisitNo === madeInVisit(save).VisitNo;
    if (stamp && (isNew || (this.isInShop && !isOfThisVisit)))
      await save.stampCustomer(check.CustomerID, stamp);
  }

  #nextNumber() {
    const { code, data, lineOfBusiness, tolka } = this;
    return data.transaction((tx) => tolka.getOwnerVou(tx, code, lineOfBusiness));
  }

  /** A new check gets the next number of its kind. */
  async #number(): Promise<NumberedVoucher | undefined> {
    const { core, corrected } = this;
    const kind = await this.#nextNumber();
    if (!kind.ok) return void (await core.showMessage(kind.message));
    if (!corrected) return kind.vou;
    return {
      ...kind.vou,
      VouTypeID: corrected.type,
      VouNumber: corrected.number,
      CurrentSerial: corrected.serial,
    };
  }

  /** Takes the rows away that are saved anew. The company may have got them while they were corrected. What is not shown stays. */
  async #makeRoom(
    tx: Transaction,
    save: DocumentSave,
  ): Promise<Pick<SavedCheck, 'date' | 'fiscDate' | 'madeBy'>> {
    const saved = (await this.#readCorrected(tx)) ?? save.refuse('VoucherIsUploaded');
    const { name, rows } = shopCheckOf(this.code).corrections!;
    const { CustomerID, date, fiscDate, note, number, serial, type, ...madeBy } = saved;
    const document = { [`${name}Type`]: type, [`${name}Number`]: number };
    for (const [table, own] of rows)
      await this.#remove(tx, table, document, await tx.getData(own, type, number));
    const pictures = await tx.getData(PICTURES, type, number);
    await this.#remove(tx, 'bfruMerchPictures', { VoucherType: type, VoucherNumber: number }, pictures);
    return { date, fiscDate, madeBy };
  }

  async #remove(
    tx: Transaction,
    table: string,
    document: Record<string, string | number>,
    rows: readonly SavedLine[],
  ): Promise<void> {
    const shown = rows.filter(this.#isShown);
    if (shown.length === rows.length) return tx.deleteData({ [table]: document });
    for (const { ItemBatch, ItemID = null } of shown)
      await tx.deleteData({
        [table]: { ...document, ItemID, ...(ItemBatch !== undefined && { ItemBatch }) },
      });
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}

/** The key for a note about the whole check. */
export const noteKey: ScreenAction<ScreenController & { askNote(): unknown }> = {
  key: 'noteButton',
  icon: 'edit',
  text: words.note,
  tap: (screen) => screen.askNote(),
};
