/** What a user may set on his device, and what his company may ask him about it. */
import type { App } from '../../app.ts';
import type { Owner, OwnerPrinter } from '../../data/tables/owner.ts';
import type { HHUser } from '../../data/tables/users.ts';
import type { KeyTap } from '../../kit/label.ts';
import { languageOfKey } from '../login/face.ts';
import { passwordOfCompany } from '../login/queries.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import { getPrinters } from './queries.ts';
import texts from './texts.ts';

interface SettingConfig {
  /** Only asks for a new password, as for a user who signs in for the first time. */
  asks?: 'ChangePass';
}

export class SettingController extends ScreenController<SettingConfig> {
  printerStore = this.data.createStore<OwnerPrinter>();
  loginUserData: HHUser | undefined;
  owner: Owner | undefined;
  isCopied = false;

  async initPanel({ asks }: SettingConfig): Promise<unknown> {
    if (asks === 'ChangePass') {
      this.run(() => this.changePassword());
      return this.refuse();
    }
    return this.data.transaction(async (tx) => {
      this.printerStore.load(await getPrinters(tx));
      this.loginUserData = await this.tolka.getHHUser(tx);
      this.owner = await this.tolka.getOwner(tx);
    });
  }

  /** The printer in use. None when the company has given him none, or has taken back the one in use. */
  get printer(): OwnerPrinter | undefined {
    const used = this.core.getIntSetting('PrinterID', 0);
    return this.printerStore.find(({ PrinterID }) => PrinterID === used);
  }

  get mayChoosePrinter(): boolean {
    return this.tolka.getSetting('AllowChangePrinter', 0) !== 0 && this.printerStore.rows.length > 0;
  }

  /** A browser does not find a printer by its address: the user points at it. */
  get findsPrinter(): boolean {
    const { bluetooth } = this.device;
    return bluetooth?.choose !== undefined && Boolean(this.printer?.PrinterBTAddress);
  }

  async onSettingLabelTap({ key, element }: KeyTap): Promise<void> {
    const language = languageOfKey(key);
    if (language) return this.core.changeLanguageTo(language);
    switch (key) {
      case 'printer':
        return this.#choosePrinter(element);
      case 'findPrinter':
        // Who closes the browser's list keeps the printer that he has.
        return this.device.bluetooth?.choose?.().catch(() => {});
      case 'testPrint':
        return this.#testPrint();
      case 'ChangePass':
        return this.changePassword();
      case 'version':
        return this.#lookForVersion();
      case 'copy':
        this.isCopied = await this.device.copyToClipboard(this.device.getDeviceId());
    }
  }

  async #choosePrinter(anchor: Element | undefined): Promise<void> {
    const printer = await this.core.showMenuList({
      anchor,
      title: this.text(texts.printer),
      rows: this.printerStore,
      value: this.printer?.PrinterID,
      valueField: 'PrinterID',
      displayField: 'PrinterDesc',
    });
    if (!printer) return;
    for (const setting of ['PrinterID', 'ChosenPrinterID']) this.core.setSetting(setting, printer.PrinterID);
    this.core.setSetting('PrinterDotPerInch', printer.PrinterDotPerInch);
  }

  async #testPrint(): Promise<void> {
    const { printer } = this;
    if (!printer) return;
    const printed = await this.core.busy('Printing', () => this.app.printing.printTestPage(printer));
    if (printed && !printed.ok) await this.core.showMessage(printed.message);
  }

  async #lookForVersion(): Promise<void> {
    const { update } = this.core;
    const looked = await update.look();
    if (!looked.ok) return looked.message ? this.core.showMessage(looked.message) : undefined;
    if (!update.isReady && !update.isFetching) await this.core.showMessage('versionIsCurrent');
  }

  async changePassword(): Promise<void> {
    const typed = await this.tolka.showChangePassword();
    if (typed) await this.changeUserPass(typed);
  }

  async changeUserPass(typed: { NewPass: string }): Promise<void> {
    await this.core.busy('savingPassword', () => storePassword(this.app, typed));
    await this.core.showMessage('passwordChanged');
  }
}

const CODE = 'ChangePassword';

/** Gives the signed-in user a new password. It holds at once, and travels to the company with his other work. */
async function storePassword(
  { action, core, data, device }: App,
  { NewPass }: { NewPass: string },
): Promise<void> {
  const HHUserID = core.getIntSetting('HHUserID', 0);
  const HHUserPassword = await device.decodePassword(NewPass);
  const changed = { IsPasswordReset: 1, IsFirstLogin: 0 };
  await data.transaction(async (tx) => {
    const _PasswordBefore = await passwordOfCompany(tx, HHUserID);
    await tx.updateData({ bfrdHHUser: [{ pk: { HHUserID }, dt: { HHUserPassword, ...changed } }] });
    // An earlier change that the company has not heard of is worth nothing any more.
    await tx.deleteData({ bfruConfig: { ConfigCode: CODE, ConfigID: HHUserID } });
    const row = { ConfigCode: CODE, ConfigID: HHUserID, ConfigFieldInt1: HHUserID };
    await tx.insertData({
      bfruConfig: [{ ...row, ConfigFieldNText1: HHUserPassword, _PasswordBefore, ...changed }],
    });
    await action.onChangePassword(tx);
  });
}
