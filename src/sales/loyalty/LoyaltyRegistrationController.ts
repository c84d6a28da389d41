/** The visited customer joins loyalty programmes. The company has to hear of it at once: it is done online. */
import { toTolkaString } from '../../base/dates.ts';
import { LANGUAGES } from '../../base/names.ts';
import {
  getCustomerProgrammes,
  getOpenProgrammes,
  newMember,
  type OpenProgramme,
} from '../../core/product/loyaltyPoints.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Position } from '../../data/device/findPosition.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { KeyTap } from '../../kit/label.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import './texts.ts';

/** Values of `AllowCustomerLoyaltyRegistration`; with all others everybody may. */
const NOBODY = 2;
const WITH_APPROVAL = 3;

/**
 * Opening the panel runs through the checks of `initPanel`, and the first that fails ends it with
 * `refuse`. After that the taps drive everything through `#keys`: choose programmes, confirm,
 * send, and keep the result on the device. The view reads `failure` to decide between the choice
 * and another try.
 */
export class LoyaltyRegistrationController extends ScreenController {
  customerData!: Customer;
  /** The programmes that the customer can still join, and those of them that he wants to. */
  loyaltyProgramStore: readonly OpenProgramme[] = [];
  /**
   * Stays empty until somebody chooses. It holds rows of `loyaltyProgramStore` in the order of
   * that list.
   */
  loyaltyPrograms: readonly OpenProgramme[] = [];
  /** The programmes that he is a member of. */
  customerLoyaltyProgram: readonly Pick<OpenProgramme, `LoyaltyProgramDescLan${1 | 2 | 3 | 4}`>[] = [];
  /** Why the company has not registered him. */
  failure: string | undefined;

  /**
   * One object for the whole life of the screen: `#approval` asks through it, and
   * `#keepMembership` later saves through the same one.
   */
  readonly approvals = new Approvals(this.app);
  /**
   * Set by the last step of `initPanel`. Registering reads it without a check, so it must not run
   * before that step has succeeded.
   */
  #place!: Position;

  /**
   * The order of the steps matters: data first, then the rules that need no one's help, then the
   * approval, and the position at the end. It gives true when the customer may register, otherwise
   * what `refuse` gives.
   */
  async initPanel() {
    const { core, data, device, tolka } = this;
    const customerId = core.getIntSetting('VisitCustomerID', 0);
    const [customer, open, own] = await core.busy('LoadingItem', () =>
      data.transaction(
        async (tx) =>
          [
            await tolka.getCustomer(tx, customerId),
            await getOpenProgrammes(tx, customerId, this.now()),
            await getCustomerProgrammes(tx, customerId, this.now()),
          ] as const,
      ),
    );
    // An unknown customer and an empty list end with the same message. Past this line both are
    // certain, and they are stored before the other checks because `#approval` reads them.
    if (!customer || open.length === 0) return this.refuse('NoLoyaltyProgram');
    this.customerData = customer;
    this.loyaltyProgramStore = open;
    this.customerLoyaltyProgram = own;

    if (tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    const mode = tolka.getCustomerSetting('AllowCustomerLoyaltyRegistration', customerId, NOBODY);
    // With 2 the panel is refused, with 3 an approval is asked for, and with another number, such
    // as 1, it goes straight on to the position.
    if (mode === NOBODY) return this.refuse('NotAllowLoyaltyReg');
    // The approval is asked for in this mode alone, since `&&` stops before the call in the
    // others. A denied one is refused without a message code.
    if (mode === WITH_APPROVAL && !(await this.#approval())) return this.refuse();

    // Nobody waits for a position if one of the checks above has already refused the panel. When
    // nothing was found at all, `refuse` gets no message.
    const found = await device.getPosition();
    if (!found?.ok) return this.refuse(found?.message);
    this.#place = found.position;
    return true;
  }

  /**
   * Asks for the approval with the names in each language side by side, so that for n = 2 there
   * are `CustomerDescLan2` and `ProgramsDescLan2`. The programmes are all that are open to him,
   * joined by commas, because nothing has been chosen yet at this point.
   */
  #approval() {
    const { customerData } = this;
    const details = Object.fromEntries(
      LANGUAGES.flatMap((n) => [
        [`CustomerDescLan${n}`, customerData[`CustomerDescLan${n}`]],
        [
          `ProgramsDescLan${n}`,
          this.loyaltyProgramStore.map((one) => one[`LoyaltyProgramDescLan${n}`]).join(','),
        ],
      ]),
    );
    return this.approvals.ask('AllowLoyaltyReg', {
      messageCode: 'AllowLoyaltyReg',
      ACCustomField3: customerData.CustomerID,
      ACCustomField9: JSON.stringify({ ...details, CustomerNumber: customerData.CustomerNumber }),
    });
  }

  /** The names of what he wants to join, in the user's language. */
  get SelectedLoyaltyProgram(): string {
    return this.#namesOf(this.loyaltyPrograms);
  }
  /**
   * The view leaves out the row of memberships when this is an empty string.
   */
  get currentPrograms(): string {
    return this.#namesOf(this.customerLoyaltyProgram);
  }

  /**
   * Takes plain objects because its two callers hold rows of different types. The names are looked
   * up at each call, so they are not tied to the language in which the panel was opened.
   */
  #namesOf(programmes: readonly object[]): string {
    return this.utils.series(programmes.map((one) => this.lan(one, 'LoyaltyProgramDesc')));
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  #keys: Record<string, () => unknown> = {
    // One button does two things: with no programme chosen it opens the list, otherwise it asks
    // for confirmation.
    registration: () => (this.loyaltyPrograms.length === 0 ? this.showLoyaltyProgram() : this.#confirm()),
    edit: () => this.showLoyaltyProgram(),
    // Sends the same choice again without another confirmation.
    tryAgain: () => this.customerLoyaltyRegistration(),
    cancel: () => this.core.removePanel(this),
  };

  /**
   * A tap whose key has no entry in `#keys` does nothing.
   */
  async onRegistrationLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    await this.#keys[key]?.();
  }

  async showLoyaltyProgram(): Promise<void> {
    const chosen = await this.tolka.showSearchableMenuList({
      rows: this.loyaltyProgramStore,
      value: this.loyaltyPrograms.map(({ LoyaltyProgramID }) => LoyaltyProgramID),
      valueField: 'LoyaltyProgramID',
      displayField: 'LoyaltyProgramDesc',
      title: 'loyaltyProgramMessage',
      isMultiSelection: true,
    });
    // A list that is closed without an answer leaves the choice as it was. An empty array is an
    // answer: it passes this line and clears the choice.
    if (!chosen) return;
    // The whole rows are needed again, not just their IDs: the names are shown, and the tier ID is
    // sent with the registration.
    this.loyaltyPrograms = this.loyaltyProgramStore.filter((one) => chosen.includes(one.LoyaltyProgramID));
  }

  async #confirm(): Promise<void> {
    const names = [this.SelectedLoyaltyProgram];
    // Anything but a plain true leaves the customer unregistered and the choice untouched.
    if ((await this.core.showConfirmMessage('confirmLoyaltyRegistration', names)) === true)
      await this.customerLoyaltyRegistration();
  }

  /** Registers the customer. It can be tried again whatever became of the first time: twice is as good as once. */
  async customerLoyaltyRegistration(): Promise<void> {
    const { core, sync } = this;
    const { CustomerID } = this.customerData;
    const { latitude, longitude } = this.#place;
    // Only the two IDs of each programme are sent, as one JSON string within the fields.
    const chosen = this.loyaltyPrograms.map(({ LoyaltyProgramID, LoyaltyProgramTierID }) => ({
      LoyaltyProgramID,
      LoyaltyProgramTierID,
    }));
    const fields = {
      customerId: CustomerID,
      hhUserID: core.getIntSetting('HHUserID', 0),
      loyaltyPrograms: JSON.stringify(chosen),
      latitude,
      longitude,
    };
    const answer = await sync.request('customerLoyaltyRegistration', fields, { takesAnyAnswer: true });
    // A successful second try clears the reason of the first.
    this.failure = answer.ok ? undefined : core.getText(answer.message, answer.params);
    // After a refusal nothing is written on the device, and the panel stays open with `failure`
    // set.
    if (!answer.ok) return;
    // The membership is written before the panel goes, so if writing fails the panel does not
    // close and no success is announced.
    await this.#keepMembership();
    core.removePanel(this);
    await core.showMessage('LoyaltyRegistered', [this.SelectedLoyaltyProgram]);
  }

  /** Keeps the membership, so that the device knows of it before the next download. */
  async #keepMembership(): Promise<void> {
    const { CustomerID } = this.customerData;
    const date = toTolkaString(this.now());
    await this.data.transaction(async (tx) => {
      // Rows of an earlier try are deleted first, otherwise registering twice would insert the
      // same membership twice.
      for (const { LoyaltyProgramID } of this.loyaltyPrograms)
        await tx.deleteData({ bfrdLoyaltyProgramCustomer: { CustomerID, LoyaltyProgramID } });
      await tx.insertData({
        bfrdLoyaltyProgramCustomer: this.loyaltyPrograms.map((one) => newMember(CustomerID, one, date)),
      });
      // The approval is saved in the transaction of the memberships that it allowed, so that they
      // are stored together.
      await this.approvals.save(tx);
    });
  }
}
