/** Registers the device with the tax authority, or renews its certificate; each line of business has one of its own, where there are several. */
import { readObject } from '../../base/encodings.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { LineOfBusiness } from '../../data/tables/owner.ts';
import type { KeyTap } from '../../kit/label.ts';
import { Form, type FormField } from '../../ui/form/Form.ts';
import { isJordan } from '../invoiceChain.ts';
import {
  handIn,
  hasWaitingCertificate,
  type Registered,
  registerTerminal,
  type TerminalInfo,
} from './registerTerminal.ts';
import '../messages.ts';
import texts from './texts.ts';

/** The certificate of the salesman, or the newest one of a line of business, with what it was asked for with. */
const CERTIFICATE = sql<{ CertificateCsrJson: string | null }, [lineOfBusiness: number]>`
  SELECT c.CertificateCsrJson FROM bfrdCertificate c
  WHERE c.CertificateID = iif(?1 = -1,
    (SELECT CertificateID FROM bfrdOwner ORDER BY Id LIMIT 1),
    (SELECT max(CertificateID) FROM bfrdOwnerLOBCertificate WHERE LOBID = ?1))`;
const LINES = sql<LineOfBusiness>`SELECT * FROM bfrdLineOfBusiness ORDER BY Id`;

/** In the order of the fields, with what is said of one that is empty. */
const NEEDED = {
  Otp: 'insertOTPCode',
  CommonName: 'insertCommonName',
  SolutionName: 'insertSolutionName',
  SolutionModel: 'insertSolutionModel',
  SolutionSerialNumber: 'insertSolutionSerialNumber',
} as const satisfies Partial<Record<keyof TerminalInfo, string>>;

const code: FormField<TerminalInfo> = {
  name: 'Otp',
  type: 'text',
  inputMode: 'numeric',
  label: texts.otp,
  isNeeded: true,
};
const device: readonly FormField<TerminalInfo>[] = [
  { name: 'CommonName', type: 'text', label: texts.commonName },
  { name: 'SolutionName', type: 'text', label: texts.solutionName, isShort: true },
  { name: 'SolutionModel', type: 'text', label: texts.solutionModel, isShort: true },
  { name: 'SolutionSerialNumber', type: 'text', label: texts.serialNumber },
];

interface CertificateConfig {
  /** The line of business that needs one. */
  LOBID?: number | null;
}

export class ZatcaCertificateRequestController extends ScreenController<CertificateConfig> {
  /** Where each line of business has a terminal, they are chosen from here. */
  lines: readonly LineOfBusiness[] = [];
  line: LineOfBusiness | undefined;
  isRegistered = false;
  form: Form<TerminalInfo> | undefined;
  #ownerGuid = '';

  async initPanel({ LOBID }: CertificateConfig): Promise<unknown> {
    const { app, core, data, tolka } = this;
    if (isJordan(app)) return this.refuse('certificateNotNeeded');
    // The company gives a number to what the authority has issued before.
    if (hasWaitingCertificate(app)) await this.#tell(await core.busy('Loading', () => handIn(app)));
    if (tolka.getSetting('ItemLineOfBusinessMode', 0) !== 0) {
      this.lines = await data.transaction((tx) => tx.getData(LINES));
      this.line = this.lines.find((line) => line.LOBID === LOBID);
      return this.line && this.#load();
    }
    const guid = await this.#terminalId();
    if (!guid) return this.refuse();
    this.#ownerGuid = guid;
    return this.#load();
  }

  /** The name by which the authority knows the salesman's device: the company learns of it before it is used. */
  async #terminalId(): Promise<string | undefined> {
    const { core, data, sync, tolka } = this;
    const known = (await data.transaction((tx) => tolka.getOwner(tx)))?.OwnerGuid;
    if (known) return known;
    const ownerGuid = crypto.randomUUID();
    const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
    const options = { standard, takesAnyAnswer: true };
    const told = await sync.request('OwnerGuidUpdate', { ownerGuid }, options);
    if (!told.ok)
      return void (told.reason !== 'diverted' && (await core.showMessage(told.message, told.params)));
    await data.transaction((tx) =>
      tx.updateData({ bfrdOwner: [{ pk: {}, dt: { OwnerGuid: ownerGuid, ZatcaInvoiceCounter: 0 } }] }),
    );
    return ownerGuid;
  }

  async #load(): Promise<void> {
    const { core, data, line } = this;
    const known = await data.transaction((tx: Transaction) => tx.getRecord(CERTIFICATE, line?.LOBID ?? -1));
    const asked = readObject(known?.CertificateCsrJson) as Partial<TerminalInfo>;
    const isRegistered = known !== undefined;
    this.isRegistered = isRegistered;
    // A renewed certificate names the device as the first one did.
    const about = device.map((field) => ({ ...field, isLocked: isRegistered, isNeeded: !isRegistered }));
    this.form = new Form(this, [code, ...about], {
      TerminalID: asked.TerminalID || this.#ownerGuid || crypto.randomUUID(),
      Otp: '',
      CommonName: asked.CommonName || core.getSetting('ownerId', ''),
      SolutionName: asked.SolutionName || this.device.getDeviceManufacturer(),
      SolutionModel: asked.SolutionModel || this.device.getDeviceModel(),
      SolutionSerialNumber: asked.SolutionSerialNumber || this.device.getDeviceId(),
    });
  }

  async onCertificateRequestLabelTap(tap: KeyTap): Promise<void> {
    if (tap.key === 'LOB') await this.#chooseLine(tap.element);
    else if (tap.key === 'Ok' || tap.key === 'Renew') await this.#register(tap.key === 'Renew');
    else await this.form?.onTap(tap);
  }

  async #chooseLine(anchor: Element | undefined): Promise<void> {
    const chosen = await this.core.showMenuList({
      rows: this.lines,
      value: this.line?.LOBID,
      valueField: 'LOBID',
      displayField: 'LOBDesc',
      title: this.text(texts.lineOfBusiness),
      anchor,
    });
    if (!chosen) return;
    this.line = chosen;
    await this.#load();
  }

  async #register(isRenewal: boolean): Promise<void> {
    const { app, core, form, line } = this;
    if (!form) return;
    for (const [field, message] of Object.entries(NEEDED))
      if (!form.values[field as keyof typeof NEEDED].trim()) return this.refuseField(field, message);
    const registered = await core.busy('requesting', () =>
      registerTerminal(app, { terminal: form.values, LOBID: line?.LOBID ?? null, isRenewal }),
    );
    await this.#tell(registered);
    if (registered.ok) core.removePanel(this);
  }

  async #tell(registered: Registered): Promise<void> {
    if (registered.ok) this.core.tell('successRegistration');
    else await this.core.showMessage(registered.message, registered.params);
  }
}
