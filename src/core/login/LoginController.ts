/**
 * Decides who works on the device. The user picks his name, or scans it, and gives his password; then the app goes to
 * where his day stands.
 */
import { endedBy } from '../../data/outcomes.ts';
import type { Company, Owner } from '../../data/tables/owner.ts';
import type { HHUser } from '../../data/tables/users.ts';
import type { LabelChange, LabelSwipe, LabelTap } from '../../kit/label.ts';
import { JourneyLevel } from '../menu/menuEntries.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import { languageOfKey } from './face.ts';
import { getUsers, type LoginUser, passwordOf, replaceUsers } from './queries.ts';
import texts from './texts.ts';
import type { Tried } from './WrongTries.ts';

/** How long each background picture stays. */
const PICTURE_TIME = 4000;

export class LoginController extends ScreenController {
  userStore = this.data.createStore<LoginUser>();
  /** The user who was chosen. */
  userRecord: LoginUser | undefined;
  /** What was typed, until it has opened the app. */
  hhUserPassword = '';
  isPasswordShown = false;

  company: Company | undefined;
  owner: Owner | undefined;

  readonly backgroundImageRecord = [1, 2, 3];
  /** The picture shown now. */
  defaultImg = 1;

  #pictures: ReturnType<typeof setInterval> | undefined;
  /** Enter after a typed password arrives twice, from the form and from the barcode reader. */
  #isSigningIn = false;

  /** The screen shows at once; its data follow. */
  initPanel(): void {
    this.run(() =>
      this.data.transaction(async (tx) => {
        this.userStore.load(await getUsers(tx));
        this.company = await this.tolka.getCompany(tx);
        this.owner = await this.tolka.getOwner(tx);
      }),
    );
    if (this.hasPictures) this.startInterval();
  }

  onRemovePanel(): void {
    clearInterval(this.#pictures);
    this.#forgetPassword();
  }

  // The form ----------------------------------------------------------------------------------------------------

  async onLoginLabelTap({ key, element }: Pick<LabelTap, 'key'> & Partial<LabelTap>): Promise<void> {
    const language = languageOfKey(key);
    if (language) return this.core.changeLanguageTo(language);
    switch (key) {
      case 'userName':
        return this.#chooseUser(element);
      case 'showPassword':
        this.isPasswordShown = !this.isPasswordShown;
        return;
      case 'login':
        return this.login();
      case 'Refresh':
        return this.GetOwnerHHUsers();
      case 'help':
        return this.core.showHelpPanel();
    }
  }

  onLoginLabelChange({ key, value }: Pick<LabelChange, 'key' | 'value'>): void {
    if (key === 'password') this.hhUserPassword = value;
  }

  async #chooseUser(anchor: Element | undefined): Promise<void> {
    const chosen = await this.core.showMenuList({
      anchor,
      title: this.text(texts.chooseUser),
      rows: this.userStore.rows.map((user) => ({
        user,
        id: user.HHUserID,
        name: this.lan(user, 'HHUserDesc'),
      })),
      value: this.userRecord?.HHUserID,
      valueField: 'id',
      displayField: 'name',
    });
    if (chosen) this.#take(chosen.user);
  }

  #take(user: LoginUser | undefined): void {
    this.userRecord = user;
    this.#forgetPassword();
  }

  #forgetPassword(): void {
    this.hhUserPassword = '';
    this.isPasswordShown = false;
  }

  /** The first scan says who it is, the next one is his password. */
  async readBarcode(text: string): Promise<void> {
    if (this.tolka.isOwnerType(this.tolka.POS) || this.core.getActiveModal()) return;
    if (this.userRecord) return this.checkLogin(text);
    const user = this.userStore.find(({ HHUserName }) => HHUserName === text);
    if (user) this.#take(user);
    // It may be his password, which nobody else should read.
    else await this.core.showMessage('InvalidBarcode', ['']);
  }

  // Signing in --------------------------------------------------------------------------------------------------

  async login(): Promise<void> {
    if (!this.userRecord) return this.refuseField('userName', 'SelectUser');
    if (this.hhUserPassword === '') return this.refuseField('password', 'InsertPassword');
    await this.checkLogin(this.hhUserPassword);
  }

  async checkLogin(typed: string): Promise<void> {
    const user = this.userRecord;
    if (!user || this.#isSigningIn) return;
    this.#isSigningIn = true;
    try {
      const signedIn = await this.core.busy('Logining', () => this.#signIn(user.HHUserID, typed));
      if (!signedIn.ok) return await this.refuseField('password', signedIn.message, signedIn.params);
      this.#forgetPassword();
      await this.#goToWork();
      this.run(() => this.core.screens.loadAfterLogin());
      this.run(() => this.menu.resumeBreak());
    } finally {
      this.#isSigningIn = false;
    }
  }

  async #signIn(userId: number, typed: string): Promise<Tried> {
    const checked = await this.core.tries.test('password', () => this.#check(userId, typed), userId);
    if (!checked.ok) return checked;
    const before = this.core.getIntSetting('HHUserID', 0);
    const logged = await this.data.transaction((tx) => this.action.onLogin(tx, userId));
    if (!logged.ok) return logged;
    if (userId !== before) await this.core.screens.loadRuntime();
    await this.menu.refreshMenu();
    return { ok: true };
  }

  async #check(userId: number, typed: string): Promise<Tried> {
    const password = await this.data.transaction((tx) => passwordOf(tx, userId));
    const isRight = password && (await this.device.isPassword(typed, password, userId));
    return isRight ? { ok: true } : { ok: false, message: 'InvalidUser' };
  }

  /** Closes the login and opens what the day of this user begins or goes on with. */
  async #goToWork(): Promise<void> {
    const { core, menu, tolka } = this;
    if (tolka.isOwnerType(tolka.POS)) return this.#visitPosCustomer();

    core.removePanel(this);
    core.setSetting('login', 1);
    // A visit that was open when the app closed goes on.
    if (menu.followsPlan && menu.menuLevel !== JourneyLevel.Customer)
      return menu.setMenu(JourneyLevel.Travelling);
    if (core.hhType === 'KyAC') {
      // This app has no home: its one screen is the list of requests.
      core.removePanel();
      core.removePanelModal();
      await core.addPanel('supervisor-accesscardrequest');
    } else if (menu.showsRouteList && menu.menuLevel === JourneyLevel.Travelling) {
      await core.addPanel('tolka-customerlist');
    }
    core.run(() => this.customer.offerToLeave());
  }

  /** A cashier serves one customer, who stands for all. */
  async #visitPosCustomer(): Promise<void> {
    const { core } = this;
    const customerId = this.tolka.getSetting('POSCustomerID', 0);
    const customer = await this.data.transaction((tx) => this.customer.getCustomer(tx, customerId));
    if (customer) {
      core.removePanel(this);
      this.run(() =>
        this.customer.visitCustomer({ ...customer, acCode: null, isBarcode: false, isNew: false }),
      );
      return;
    }
    if (await core.showConfirmMessage('posDefinitionError', [], { dataSync: true, yes: false })) {
      this.menu.setMenuWidth(0);
      if (await core.addPanelModal('core-synchronization')) await this.#visitPosCustomer();
    }
  }

  // The company's users -----------------------------------------------------------------------------------------

  /** Fetches the users and their passwords without a whole synchronisation. */
  async GetOwnerHHUsers(): Promise<void> {
    const { core, sync } = this;
    // A password that was changed here must be there first, or it would come back as the old one.
    const uploaded = await sync.fullUpload();
    if (!uploaded.ok) return sync.explain(uploaded);

    const fields = {
      companyID: core.getIntSetting('companyId', 0),
      OwnerID: core.getIntSetting('ownerId', 0),
    };
    const outcome = await sync.request<{ data?: HHUser[] }>('GetOwnerHHUsers', fields, {
      standard: ['hhVersion', 'dbVersion'],
    });
    if (!outcome.ok) return sync.explain(endedBy(outcome), { otherwise: 'ServerNotAvailable' });
    const { data } = outcome.reply;
    if (!Array.isArray(data)) return;

    const users = await this.data.transaction(async (tx) =>
      (await replaceUsers(tx, data)) ? getUsers(tx) : undefined,
    );
    if (!users) return core.showMessage('noUsersSent');
    this.userStore.load(users);
    const chosen = this.userRecord?.HHUserID;
    const keepsChoice = this.tolka.getSetting('ChangePasswordMode', 1) !== 1;
    this.#take(keepsChoice ? this.userStore.find(({ HHUserID }) => HHUserID === chosen) : undefined);
  }

  // Pictures ----------------------------------------------------------------------------------------------------

  /** There are pictures where there is room beside the form. */
  get hasPictures(): boolean {
    return this.core.hhType === 'KySupervisor' || this.core.deviceType === 'Desktop';
  }

  startInterval(): void {
    this.#pictures = setInterval(() => this.refreshLoginInterval(), PICTURE_TIME);
  }

  refreshLoginInterval(): void {
    this.#turnPictures(1);
    this.core.redraw();
  }

  onLoginBackgroundLabelSwipe({ direction }: Pick<LabelSwipe, 'direction'>): void {
    if (direction === 'left') this.#turnPictures(1);
    if (direction === 'right') this.#turnPictures(-1);
  }

  #turnPictures(step: 1 | -1): void {
    const pictures = this.backgroundImageRecord;
    const next = pictures.indexOf(this.defaultImg) + step;
    this.defaultImg = pictures.at(next % pictures.length)!;
  }
}
