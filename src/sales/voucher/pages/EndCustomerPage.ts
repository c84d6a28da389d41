/** One buyer at the counter: shown, corrected, or registered with the company. */
import { html, type TemplateResult } from 'lit';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { tellWhy } from '../../../data/outcomes.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { Form, type FormField } from '../../../ui/form/Form.ts';
import { formFacts, formFields } from '../../../ui/form/formFields.ts';
import { type EndCustomer, FEMALE, MALE, nobody } from '../../model/header.ts';
import texts from '../endCustomers/texts.ts';
import { VoucherPage } from '../VoucherPage.ts';
import { chooseEndCustomer } from './EndCustomersPage.ts';

declare global {
  interface VoucherPages {
    endCustomer: EndCustomerPage;
  }
}

/**
 * Counts characters, not digits: spaces and a plus sign use up the length too.
 */
const LONGEST_NUMBER = 14;

const titles = {
  shown: texts.CustomerDetails,
  new: texts.posCustomerRegister,
  edited: texts.editCustomer,
} as const;

/**
 * One form serves three states: 'shown' lists the facts, 'new' and 'edited' let them be changed.
 * Other pages come in through showCustomer or register, which both build a new form before the
 * page is shown.
 */
export default class EndCustomerPage extends VoucherPage {
  state: keyof typeof titles = 'shown';
  /**
   * Begins with nobody, so that the page can be drawn before a buyer is given. The field is set
   * after the base class has been constructed, whose text and screen #formOf uses.
   */
  #form = this.#formOf(nobody);

  titlebar(): Titlebar {
    return { title: titles[this.state] };
  }

  /** What the form holds: a copy, until it is saved. */
  get POSCustomerDetail(): EndCustomer {
    return this.#form.values;
  }

  showCustomer(customer: EndCustomer): void {
    const hasGender = [MALE, FEMALE].includes(customer.POSCustomerCustom3);
    // A gender that is neither MALE nor FEMALE is set to MALE in the form's copy, because the list
    // offers just these two. The record that was passed in stays as it is.
    this.#form = this.#formOf({ ...customer, ...(!hasGender && { POSCustomerCustom3: MALE }) });
    this.#enter('shown');
    this.screen.show('endCustomer');
  }

  /** Registers a new buyer. What was looked for in vain is his number, or his name. */
  register(sought: string): void {
    // Digits, spaces and plus signs alone make a number: "+20 100" goes into the mobile field,
    // "Ali 2" into the name. An empty search does not match and leaves the name empty.
    const field = /^[\d\s+]+$/.test(sought) ? 'POSCustomerMobileNo' : 'POSCustomerName';
    this.#form = this.#formOf({ ...nobody, [field]: sought.trim() });
    this.#enter('new');
    this.screen.show('endCustomer');
  }

  #enter(state: keyof typeof titles): void {
    this.state = state;
    // The title is rewritten here only if the page is already open, as when Edit is tapped. Before
    // that, setting the state is enough, since titlebar() reads it.
    if (this.screen.page?.name === 'endCustomer') {
      this.screen.titlebar = { ...this.screen.titlebar, ...this.titlebar() };
    }
  }

  #formOf(customer: EndCustomer): Form<EndCustomer> {
    const genders = [
      { id: MALE, name: this.text(texts.male) },
      { id: FEMALE, name: this.text(texts.female) },
    ];
    // The keys NameField and MobileField are also used by #save to point at a refused field, so
    // they have to be renamed in both places.
    const fields: FormField<EndCustomer>[] = [
      { name: 'POSCustomerName', key: 'NameField', type: 'text', label: texts.name, isNeeded: true },
      {
        name: 'POSCustomerMobileNo',
        key: 'MobileField',
        type: 'text',
        inputMode: 'tel',
        label: texts.mobile,
        isNeeded: true,
      },
      { name: 'POSCustomerAddress', key: 'AddressField', type: 'text', label: texts.address },
      {
        name: 'POSCustomerCustom1',
        key: 'EmailField',
        type: 'text',
        inputMode: 'email',
        label: texts.email,
      },
      {
        name: 'CustomerVatNumber',
        key: 'VATNumberField',
        type: 'text',
        inputMode: 'numeric',
        label: texts.vatNumber,
      },
      {
        name: 'POSCustomerCustom2',
        key: 'AgeField',
        type: 'text',
        inputMode: 'numeric',
        label: texts.age,
        isShort: true,
      },
      {
        name: 'POSCustomerCustom3',
        key: 'GenderField',
        type: 'list',
        label: texts.gender,
        isShort: true,
        rows: genders,
        valueField: 'id',
        displayField: 'name',
      },
    ];
    return new Form(this.screen, fields, customer);
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onCustomerDetailsButtomLabelTap = async ({ key }: KeyTap): Promise<unknown> => {
    if (key === 'Edit') this.#enter('edited');
    // From 'edited' it goes back to the facts. From 'shown' or 'new' it closes the page.
    if (key === 'Cancel') return this.state === 'edited' ? this.#enter('shown') : this.screen.closePage();
    if (key === 'Select') await chooseEndCustomer(this.screen, this.POSCustomerDetail);
    if (key === 'Save') await this.#save();
    return undefined;
  };

  /** The buyer is on the voucher at once. The company hears of him meanwhile. */
  async #save(): Promise<void> {
    const customer = this.POSCustomerDetail;
    const { POSCustomerMobileNo, POSCustomerName } = customer;
    // Gives the key of the first field that is empty or holds only spaces, the name before the
    // number, and false when both are filled.
    const missing = !POSCustomerName.trim() ? 'NameField' : !POSCustomerMobileNo.trim() && 'MobileField';
    if (missing) return this.screen.refuseField(missing, 'MissingData');
    // 14 characters still pass and 15 are refused.
    if (POSCustomerMobileNo.length > LONGEST_NUMBER) {
      return this.screen.refuseField('MobileField', 'CheckData', [this.text(texts.mobile)]);
    }
    // Picked before the wait below, during which the state of the page may change.
    const send = this.state === 'new' ? this.addPOSCustomerOnline : this.updatePOSCustomerOnline;
    await chooseEndCustomer(this.screen, customer);
    // The method was taken off the object above, so it needs call to get its this back.
    await send.call(this, customer);
  }

  /**
   * Takes the ID out of what is sent, because the company gives a new buyer his number. That
   * number comes back in the reply.
   */
  async addPOSCustomerOnline({ POSCustomerID: _, ...fields }: EndCustomer): Promise<void> {
    const { core, sync, voucher } = this.screen;
    // Taken from the voucher and not from the parameter: chooseEndCustomer stores a copy, so only
    // this object can be recognised again after the request.
    const chosen = voucher.header.selectedPOSCustomerDetail;
    const standard = ['dbVersion'] as const;
    const told = await sync.request<{ data: { POSCustomerID: number }[] }>('AddPOSCustomer', fields, {
      silent: true,
      standard,
    });
    if (!told.ok) return tellWhy(core, told);
    // A reply without rows gives undefined here, and the voucher then keeps its buyer without a
    // new number.
    const POSCustomerID = told.reply.data[0]?.POSCustomerID;
    // Somebody else may buy by now.
    if (POSCustomerID && chosen && voucher.header.selectedPOSCustomerDetail === chosen) {
      // Only the ID is added, to the buyer as he was chosen. If another has been put on the
      // voucher meanwhile, the test above fails and he is left alone.
      voucher.change({ selectedPOSCustomerDetail: { ...chosen, POSCustomerID } });
    }
    return undefined;
  }

  /**
   * Nothing in the reply is used, since the voucher already has the corrected values. Only a
   * failure is reported.
   */
  async updatePOSCustomerOnline(customer: EndCustomer): Promise<void> {
    const { core, sync } = this.screen;
    const options = { silent: true, standard: ['dbVersion'], takesAnyAnswer: true } as const;
    const told = await sync.request('UpdatePOSCustomer', { ...customer }, options);
    return told.ok ? undefined : tellWhy(core, told);
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const isShown = this.state === 'shown';
    const form = this.#form;
    return html`
      <div class="body">
        <div class="pack" ${label({ tap: form.onTap, input: form.onChange })}>
          ${isShown ? formFacts(form) : formFields(form)}
        </div>
      </div>
      <footer class="foot" ${label({ tap: this.onCustomerDetailsButtomLabelTap })}><div class="acts">
        <button class="btn" key="Cancel">${this.text('cancel')}</button>
        ${
          isShown
            ? html`<button class="btn" key="Edit">${this.text(texts.edit)}</button>
              <button class="btn main" key="Select">${this.text(texts.select)}</button>`
            : html`<button class="btn main" key="Save">${this.text(texts.save)}</button>`
        }
      </div></footer>`;
  }
}
