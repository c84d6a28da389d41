/** The technicians who work for the visited customer: a salesman registers them at the loyalty service, and has them verified. */
import { namesFrom, namesOf } from '../../base/names.ts';
import { loyaltyUser } from '../../core/product/notedPayouts.ts';
import { techniciansOf } from '../../core/product/technicians.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { CustomerUser, StaffType } from '../../data/tables/loyalty.ts';
import { FormPage } from '../../documents/FormPage.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { Form } from '../../ui/form/Form.ts';
import { askService } from '../redemption/readRequests.ts';
import { countryOf, internationalNumber, localNumber } from './mobileNumbers.ts';
import { TechnicianPictures } from './TechnicianPictures.ts';
import { saveTechnician, sendTechnician, staffTypes, type TechnicianValues } from './technicians.ts';
import texts from './texts.ts';
import type { KnownTechnician } from './tolka-transferfoiltechnician.ts';
import {
  askVerification,
  readVerifications,
  type Verification,
  withdrawVerification,
} from './verification.ts';

/** The values of `efoilStaffControlMode` with which a supervisor allows each new technician. */
const WITH_APPROVAL: readonly number[] = [2, 4];

/**
 * Searches the names alone: a mobile or identity number that is typed in is not compared.
 */
const search = searchBy<CustomerUser>((one) => namesOf(one, 'UserName'));

/**
 * Leads from the list to a form and back. A tap fills the form through `#open`; `#save` checks it,
 * asks the service whose number it is, sends the technician and then stores him on the device. The
 * list itself comes from the device through `#read`, so it stands there before the service has
 * answered. Verifications and pictures are added by `refreshInterval`.
 */
export class TechnicianRegistrationController extends ScreenController {
  readonly customerUser = this.data.createStore<CustomerUser>();
  readonly editor = new FormPage<TechnicianValues>(this);
  readonly pictures = new TechnicianPictures(this.app);
  /** The service has not answered the last time. */
  isOffline = false;
  searchtext = '';
  /**
   * Undefined means that the service has not told, which also makes the screen offline. A map
   * without an entry for somebody means that it has told, and has nothing about him.
   */
  #verifications: Map<string, Verification> | undefined;
  #types: readonly StaffType[] = [];
  #token = '';
  /** Who has agreed to come here. Where the service has not answered since, he need not do so again. */
  #agreed: string | undefined;
  /** Of the technician who is being registered. */
  #approvals = new Approvals(this.app);

  get #customer(): number {
    return this.core.getIntSetting('VisitCustomerID', 0);
  }
  get format(): number {
    return this.tolka.getSetting('efoilMobileNumberFormat1', 1);
  }

  /**
   * The order matters. Without a loyalty user nothing is read or opened. The list page is opened
   * before a form that was kept, so that closing the form leads back to the list. The first
   * refresh is not awaited, so a slow service does not hold up the screen.
   */
  async initPanel(): Promise<unknown> {
    const user = await this.data.transaction(loyaltyUser);
    if (!user) return this.refuse('unauthorizedToken');
    this.#token = user.Token;
    await this.#read();
    const kept = this.editor.takeUp();
    this.openPage({ name: 'technicians' });
    if (kept) this.#open(kept.before, kept.typed);
    this.run(() => this.refreshInterval());
    return undefined;
  }

  /**
   * One transaction for both, so that the types and the technicians are of the same state.
   */
  async #read(): Promise<void> {
    await this.data.transaction(async (tx) => {
      this.#types = await staffTypes(tx);
      this.customerUser.load(await techniciansOf(tx, this.#customer));
    });
  }

  /** Nothing as long as the service has not told. */
  verificationOf({ ReferenceUserID }: CustomerUser): Verification | undefined {
    // The same id may be written in capitals or small letters, so the map is asked in small
    // letters and has to be keyed that way.
    return this.#verifications?.get(ReferenceUserID?.toLowerCase() ?? '');
  }

  async #readVerifications(): Promise<void> {
    // A failed reading also drops what was known before: rather no state than an old one.
    this.#verifications = await readVerifications(this.app);
    this.isOffline = !this.#verifications;
    this.core.redraw();
  }

  /** They prove it on their own phones. */
  async refreshInterval(): Promise<void> {
    // Verifications come first and are drawn at once, as pictures are fetched one by one.
    // Repeating this costs little, since `read` skips the pictures that are already here.
    await this.#readVerifications();
    if (this.isOffline) return;
    await this.pictures.read(this.customerUser.allRows.map((one) => one.CustomerUserPictureId));
  }

  async onStaffManagementHeaderLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'Refresh') await this.core.busy('Loading', () => this.refreshInterval());
  }

  geTitlebarSearchData(text: string): void {
    this.searchtext = text;
    // The old filter goes first, so that each text is searched in the whole list: going back from
    // "ali" to "al" finds more again, and an empty text shows everybody.
    this.customerUser.clearFilter();
    if (text) this.customerUser.search(search(text));
  }

  // The list --------------------------------------------------------------------------------------------------------------

  async onStaffManagementListItemTap({
    key,
    record,
  }: Pick<RecordTap<CustomerUser>, 'key' | 'record'>): Promise<void> {
    if (key === 'Verify' || key === 'Withdraw') return this.#verify(record, key);
    // Somebody without a ReferenceUserID counts as new although he is in the list already. He
    // keeps his UserID, by which `#save` tells his own row from the others.
    this.#open({
      // Whom the service does not know is registered now.
      ReferenceUserID: record.ReferenceUserID || crypto.randomUUID(),
      UserID: record.UserID,
      isNew: !record.ReferenceUserID,
      name: this.lan(record, 'UserName'),
      mobile: localNumber(record.UserMobileNumber, this.format),
      UserNumber: record.UserNumber,
      FoilStaffTypeID: record.FoilStaffTypeID,
      UserIsHold: record.UserIsHold ?? 0,
      CustomerUserPictureId: record.CustomerUserPictureId,
    });
  }

  async #verify(record: CustomerUser, key: 'Verify' | 'Withdraw'): Promise<void> {
    // Needs a technician whom the service knows: the `!` tells the compiler so, but checks
    // nothing.
    const id = record.ReferenceUserID!;
    const who = [this.lan(record, 'UserName'), localNumber(record.UserMobileNumber, this.format)];
    if (key === 'Withdraw' && !(await this.core.showConfirmMessage('WithdrawRequest', who))) return;
    const message = await this.core.busy('uploadUpdate', async () => {
      // Has to be taken before the next line replaces the map. Where the fresh reading differs,
      // nothing is sent.
      const before = this.verificationOf(record);
      await this.#readVerifications();
      if (this.isOffline) return 'rewardUntold';
      // What he has seen may be over.
      if (this.verificationOf(record) !== before) return 'DifferentStatus';
      const isHeard = await (key === 'Verify'
        ? askVerification(this.app, id)
        : withdrawVerification(this.app, id));
      // Read again even when the request was not heard, so that the list shows what the service
      // has now. The message is handed out of `busy` and shown after it.
      await this.#readVerifications();
      return isHeard ? undefined : 'rewardUntold';
    });
    if (message) await this.core.showMessage(message);
  }

  async onStaffManagementBottomLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key !== 'New') return;
    // Starts afresh for each new technician, so that what was approved for one who was then given
    // up does not count for the next.
    this.#approvals = new Approvals(this.app);
    // With mode 2 or 4 a refusal ends here and the form does not open. Without the setting the
    // mode is 1, which asks nobody.
    if (WITH_APPROVAL.includes(this.tolka.getSetting('efoilStaffControlMode', 1))) {
      const customer = await this.data.transaction((tx) => this.customer.getCustomer(tx, this.#customer));
      const NumberOfStaff = this.customerUser.totalCount;
      // What the supervisor gets to see. The number of staff does not yet include the new one.
      const ACCustomField9 = JSON.stringify({
        CustomerNumber: customer?.CustomerNumber,
        ...namesFrom(customer, 'CustomerDesc'),
        NumberOfStaff,
      });
      if (!(await this.#approvals.ask('ALLWADDFOILTEC', { reasons: 'ifWanted', ACCustomField9 }))) return;
    }
    // The id is made once, when the form opens, so several tries at saving are about the same
    // technician. With a single type that one is chosen already; with none or several it stays
    // empty and `#save` insists on it.
    this.#open({
      ReferenceUserID: crypto.randomUUID(),
      UserID: null,
      isNew: true,
      name: '',
      mobile: '',
      UserNumber: null,
      FoilStaffTypeID: this.#types.length === 1 ? this.#types[0]!.FoilStaffTypeID : null,
      UserIsHold: 0,
      CustomerUserPictureId: null,
    });
  }

  // One of them -----------------------------------------------------------------------------------------------------------

  #open(values: TechnicianValues, typed?: TechnicianValues): void {
    // `values` are what the form started from and `typed` what was entered since. They are passed
    // separately because `before` is still asked for when he goes back.
    const list = { rows: [...this.#types], valueField: 'FoilStaffTypeID', displayField: 'FoilStaffDesc' };
    const form = new Form<TechnicianValues>(
      this,
      [
        { name: 'name', place: 1, type: 'text', label: texts.name, isNeeded: true },
        { name: 'mobile', place: 2, type: 'text', inputMode: 'tel', label: texts.mobile, isNeeded: true },
        { name: 'FoilStaffTypeID', place: 3, type: 'list', label: texts.type, isNeeded: true, ...list },
        {
          name: 'UserNumber',
          place: 4,
          type: 'text',
          inputMode: 'numeric',
          label: texts.identity,
          isNullable: true,
        },
        { name: 'UserIsHold', type: 'check', label: texts.isHold },
      ],
      values,
      typed,
    );
    this.editor.open(
      { name: 'technician', titlebar: { title: values.isNew ? texts.newOne : texts.technician } },
      form,
    );
    if (values.isNew) this.focusField('name');
  }

  async onStaffInfoLabelTap(tap: KeyTap): Promise<void> {
    const values = this.editor.form!.values;
    if (tap.key === 'cancel') await this.closePage();
    else if (tap.key === 'save') await this.#save(values);
    else if (tap.key === 'TakePicture') {
      // `undefined` leaves the picture as it is, but `null` removes it, so a check for a falsy id
      // would break removing. A new picture is uploaded by now, yet the technician gets it only
      // when he is saved. It is no field of the form, hence the value is set by hand and kept.
      const id = await this.pictures.ask(values.CustomerUserPictureId, tap.element);
      if (id === undefined) return;
      values.CustomerUserPictureId = id;
      this.editor.keep();
    } else await this.editor.onTap(tap);
  }

  /** Points are counted by what a technician does: who lacks that gets it before he is left. "Cancel" leads back all the same. */
  async onBackButtonTap(): Promise<boolean> {
    // Looks at what the form started with: choosing a type without saving it is not enough to go
    // back. A new technician may be left at any time.
    const before = this.editor.form?.before;
    if (!before || before.isNew || before.FoilStaffTypeID) return false;
    await this.refuseField('FoilStaffTypeID', 'PleaseFillTheTechType');
    return true;
  }

  async #save(values: TechnicianValues): Promise<void> {
    const number = internationalNumber(values.mobile, this.format);
    if (!values.name.trim()) return this.refuseField('name', 'PleaseFillTheTechName');
    if (!number) return this.refuseField('mobile', 'SAFillValidTecMobile', [countryOf(this.format).operator]);
    if (!values.FoilStaffTypeID) return this.refuseField('FoilStaffTypeID', 'PleaseFillTheTechType');
    if (!this.core.getIntSetting('ownerId', 0)) return this.core.showMessage('OwnerDataIssue');

    // Ids are compared without regard to capitals, as the service and the device may write them
    // differently.
    const isOther = (id: string) => id.toLowerCase() !== values.ReferenceUserID.toLowerCase();
    // His own row must not count as a duplicate. It is told by the service id, or by UserID where
    // the row has none. Numbers are compared in their international form.
    const isHere = this.customerUser.allRows.some(
      ({ ReferenceUserID: id, UserID, UserMobileNumber }) =>
        UserMobileNumber === number && (id ? isOther(id) : UserID !== values.UserID),
    );
    if (isHere) return this.refuseField('mobile', 'TechnicianIsActive');

    const known = await this.core.busy('CheckMobileNumber', () =>
      askService<KnownTechnician>(this.app, 'Security.SystemUserByMobileNumberGet', { MobileNumber: number }),
    );
    // An empty answer is a good one: nobody has this number. Only a missing answer stops here.
    if (!known) return this.core.showMessage('rewardUntold');
    // A number that belongs to somebody else cannot be given to a technician who is already
    // registered. For a new one it means that the person is known, and may move here if he agrees.
    const other = known.find(({ SystemUserID }) => isOther(SystemUserID));
    if (other && !values.isNew) return this.refuseField('mobile', 'TechnicianIsActive');
    if (other && other.SystemUserID !== this.#agreed && !(await this.#agrees(other))) return;
    // If sending fails after X has agreed, the next try with his number does not ask him again. If
    // the number then belongs to Y, Y is asked; if it belongs to nobody, the agreement is
    // forgotten.
    this.#agreed = other?.SystemUserID;

    // Who moves here keeps the id that the service knows him by, and the one made for the form is
    // dropped.
    const technician = {
      ...values,
      name: values.name.trim(),
      ReferenceUserID: other?.SystemUserID ?? values.ReferenceUserID,
    };
    const isSent = await this.core.busy('uploadUpdate', () =>
      sendTechnician(this.app, technician, number, values.isNew),
    );
    // The company hears of a change all the same. But nobody knows yet whether a new one is registered: the next try is about the same one.
    if (!isSent && values.isNew) return this.core.showMessage('rewardUntold');
    // Where storing fails, the form stays open with its approvals and the agreement. They are
    // cleared only after success, and the list is read again before the form closes over it.
    if (!(await saveTechnician(this.app, technician, number, this.#approvals))) return;
    this.#approvals = new Approvals(this.app);
    this.#agreed = undefined;
    await this.#read();
    await this.editor.close();
    await this.refreshInterval();
  }

  /** He works for somebody else, and has a say in it. */
  async #agrees(technician: KnownTechnician): Promise<boolean> {
    // Just `true` counts as a yes; a panel that is closed with another result leaves him where he
    // is.
    return (
      (await this.core.addPanelModal('tolka-transferfoiltechnician', { technician, token: this.#token })) ===
      true
    );
  }
}
