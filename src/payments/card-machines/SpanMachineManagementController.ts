/**
 * Sets up the card machines of this device: how each is reached, and which one is the default. A machine has a page of its own on phones, and
 * stands beside the list elsewhere.
 */
import { readObject } from '../../base/encodings.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { toInt } from '../../core/utils/numbers.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { SpanMachine } from '../../data/tables/cardMachines.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { Form, type FormField } from '../../ui/form/Form.ts';
import {
  type Connection,
  connectionOf,
  connections,
  getConnectionParameters,
  getSpanMachines,
  writeMachine,
} from './machines.ts';
import texts, { parameterTexts } from './texts.ts';

/** The values of `SpanMachineManagementMode`. */
const Mode = { free: 1, approved: 2, noNew: 3 };

/**
 * Both limits count the characters of the trimmed text, not its value: 5000 has four and passes,
 * 5000000 has seven and does not.
 */
const MOST_OF_PORT = 6;
/**
 * Fifteen characters hold the longest dotted address, such as 255.255.255.255.
 */
const MOST_OF_ADDRESS = 15;

/** What a supervisor is asked to allow. */
const actions = {
  add: ['Add New', 'اضافة جهاز جديد', 'Nouveau terminal'],
  edit: ['Edit existing', 'تعديل جهاز معرف مسبقا', 'Modifier un terminal'],
} as const;

/**
 * The name is the column in the record; the key is the shorter name by which taps, typing and
 * refusals speak of the field.
 */
const TEXT_FIELDS: readonly FormField<SpanMachine>[] = [
  {
    name: 'SpanMachineDescription',
    key: 'Description',
    type: 'text',
    label: texts.description,
    isNeeded: true,
  },
  { name: 'SpanMachineDeviceNumber', key: 'Number', type: 'text', label: texts.number, isShort: true },
  { name: 'SpanMachineDeviceModel', key: 'Model', type: 'text', label: texts.model, isShort: true },
];

/**
 * Text by parameter name. The names are also the keys of the JSON in which the record keeps them.
 */
type Parameters = Record<string, string>;

/** A machine that is being set up. */
interface OpenMachine {
  /**
   * Decides on saving whether approval is still to be asked: for a new machine that was done
   * before its form opened.
   */
  isNew: boolean;
  form: Form<SpanMachine>;
  /** How it is reached. */
  parameters: Form<Parameters>;
}

/** As it would be saved. */
function valuesOf({ form, parameters }: OpenMachine): SpanMachine {
  const entered = Object.entries(parameters.values).map(([name, value]) => [name, value.trim()] as const);
  return {
    ...form.values,
    SpanMachineDescription: form.values.SpanMachineDescription.trim(),
    SpanMachineConnectionModeParamJsonValue: JSON.stringify(
      Object.fromEntries(entered.filter(([, value]) => value)),
    ),
  };
}

/**
 * The list lives in machineStore and the one machine being edited in open. A tap on a row or on
 * the add key first leaves the open machine, then #show builds its two forms. Saving checks, asks,
 * writes in one transaction and reads the list anew.
 */
export class SpanMachineManagementController extends ScreenController {
  readonly machineStore = new RecordStore<SpanMachine>();
  /**
   * Undefined while no machine is being set up. It is cleared by #leave and after a save, and the
   * view picks its layout by it.
   */
  open: OpenMachine | undefined;
  /**
   * Free until reloadScreen has read the setting, and also where there is no such setting.
   */
  spanMachineManagementMode = Mode.free;
  /**
   * Filled by reloadScreen, which has to run before #show, since the fields of a connection are
   * made from these names.
   */
  #parameterNames!: Record<Connection, readonly string[]>;
  /** The open machine as it was opened. */
  #before = '';
  /**
   * Keeps what the supervisor has allowed until saveSpanMachine writes it along with the machine.
   */
  #approvals!: Approvals;

  /**
   * The list is read before its page opens, so the page has machines and parameter names to work
   * with from the start.
   */
  async initPanel(): Promise<void> {
    await this.reloadScreen();
    this.openPage({ name: 'machines' });
  }

  async reloadScreen(): Promise<void> {
    this.spanMachineManagementMode = this.tolka.getSetting('SpanMachineManagementMode', Mode.free);
    this.#approvals = new Approvals(this.app);
    await this.core.busy('LoadingItem', () =>
      this.data.transaction(async (tx) => {
        this.#parameterNames = await getConnectionParameters(tx);
        this.machineStore.load(await getSpanMachines(tx));
      }),
    );
  }

  /**
   * The mode without new machines still lets existing ones be edited, and without approval, as
   * only the approved mode asks for that.
   */
  get mayAdd(): boolean {
    return this.spanMachineManagementMode !== Mode.noNew;
  }
  get opensBeside(): boolean {
    return this.core.deviceType !== 'Phone';
  }

  // Choosing one ----------------------------------------------------------------------------------------------------

  onNewDeviceLabelTap = async ({ key }: KeyTap): Promise<void> => {
    // Unsaved changes are settled first, so no supervisor is troubled when he decides to go on
    // editing.
    if (key !== 'addNew' || !(await this.#leave())) return;
    if (this.spanMachineManagementMode === Mode.approved && !(await this.#isAllowed('add'))) return;
    // The id is made here rather than on saving, because rows are compared by it from the moment
    // the form opens. With an empty list the machine starts as the default, and #show then locks
    // that field.
    const machine: SpanMachine = {
      SpanMachineID: crypto.randomUUID(),
      SpanMachineDescription: '',
      SpanMachineDeviceNumber: '',
      SpanMachineDeviceModel: '',
      SpanMachineIsActive: 1,
      SpanMachineConnectionModeID: connections.ipAddress.mode,
      SpanMachineConnectionModeParamJsonValue: '{}',
      SpanMachineIsDefault: this.machineStore.totalCount === 0 ? 1 : 0,
    };
    this.#show(machine, true);
  };

  onSpanMachineListTap = async ({ record }: Pick<RecordTap<SpanMachine>, 'record'>): Promise<void> => {
    // A second tap on the open machine does nothing; otherwise it would ask to drop changes only
    // to show the same machine again.
    if (record.SpanMachineID === this.open?.form.values.SpanMachineID) return;
    if (await this.#leave()) this.#show(record, false);
  };

  #show(machine: SpanMachine, isNew: boolean): void {
    const others = this.#othersThan(machine);
    // With A as the default and B not, the field is locked for A and free for B. Once B is saved
    // as the default, the lock is on B.
    const isOnlyDefault = machine.SpanMachineIsDefault === 1 && !others.some(isDefault);
    const fields: FormField<SpanMachine>[] = [
      ...TEXT_FIELDS,
      // Some machine has to be it: it ends with another one that takes its place.
      {
        name: 'SpanMachineIsDefault',
        key: 'check',
        type: 'check',
        label: texts.check,
        isLocked: isOnlyDefault,
      },
    ];
    const given = readObject(machine.SpanMachineConnectionModeParamJsonValue);
    // The JSON may hold numbers, but the form and the trimming in valuesOf work on text:
    // {"Port":5000} becomes '5000'.
    const values = Object.fromEntries(Object.entries(given).map(([name, value]) => [name, String(value)]));
    this.open = {
      isNew,
      form: new Form(this, fields, machine),
      parameters: this.#parametersOf(connectionOf(machine), values),
    };
    // Taken through valuesOf rather than from the record, so that tidying the values does not
    // already look like a change.
    this.#before = JSON.stringify(valuesOf(this.open));
    if (!this.opensBeside)
      this.openPage({ name: 'machine', titlebar: { title: isNew ? texts.newMachine : texts.title } });
  }

  #parametersOf(connection: Connection, values: Parameters): Form<Parameters> {
    // Widened from the literal names, as includes would otherwise not accept an arbitrary string.
    const needed: readonly string[] = connections[connection].parameters;
    // Names that the company added come after the needed ones. They may stay empty, and without a
    // translation they are labelled with the name itself.
    const fields = this.#parameterNames[connection].map(
      (name): FormField<Parameters> => ({
        name,
        type: 'text',
        label: parameterTexts[name as keyof typeof parameterTexts] ?? name,
        isNeeded: needed.includes(name),
        isShort: true,
      }),
    );
    return new Form(this, fields, values);
  }

  /**
   * Compares ids, not objects, so it also works for edited copies and for a new machine that is
   * not in the store yet.
   */
  #othersThan({ SpanMachineID }: SpanMachine): SpanMachine[] {
    return this.machineStore.allRows.filter((other) => other.SpanMachineID !== SpanMachineID);
  }

  // Leaving it ------------------------------------------------------------------------------------------------------

  get isFormDirty(): boolean {
    // Compares results, not keystrokes: a name that is changed and then typed back as it was
    // leaves nothing to ask about.
    return this.open !== undefined && JSON.stringify(valuesOf(this.open)) !== this.#before;
  }

  /** Answers whether it was left: changes are given up only when he says so. */
  async #leave(): Promise<boolean> {
    // With no machine open, or an unchanged one, nothing is asked and the answer is true.
    if (this.isFormDirty && !(await this.core.showConfirmMessage('discardChangesMessage'))) return false;
    this.open = undefined;
    return true;
  }

  async onBackButtonTap(): Promise<boolean> {
    // Turns the answer of #leave round: true means that he stays with the open machine.
    return !(await this.#leave());
  }

  // Setting it up ---------------------------------------------------------------------------------------------------

  onSpanMachineDetailLabelTap = async (tap: KeyTap): Promise<void> => {
    const { open } = this;
    if (!open) return;
    const { values } = open.form;
    // The key names the state to be set, not a switch: 'active' gives 1 and 'hold' gives 0,
    // however often it arrives.
    if (tap.key === 'active' || tap.key === 'hold') values.SpanMachineIsActive = tap.key === 'active' ? 1 : 0;
    else if (tap.key === 'ipAddress' || tap.key === 'com') this.#connectBy(open, tap.key);
    else await open.form.onTap(tap);
  };

  #connectBy(open: OpenMachine, connection: Connection): void {
    const { values } = open.form;
    // Tapping the way already in use must not empty what was entered for it.
    if (connectionOf(values) === connection) return;
    values.SpanMachineConnectionModeID = connections[connection].mode;
    // Starts empty because both ways have a parameter called Port: a network port such as 5000
    // would otherwise be carried over as the serial one.
    open.parameters = this.#parametersOf(connection, {});
  }

  onSpanMachineDetailLabelChange = (change: LabelChange): void => {
    // One input handler covers the whole page, so the change is handed to both forms without
    // sorting it here.
    this.open?.form.onChange(change);
    this.open?.parameters.onChange(change);
  };

  onSpanMachineBottomLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'Save') await this.saveSpanMachine();
    if (key === 'Cancel' && (await this.#leave())) await this.closePage();
  };

  /** The field that is missing or cannot be right, with what is said of it. */
  validateSpanMachineDetails({
    form,
    parameters,
  }: OpenMachine): [field: string, message: string] | undefined {
    const connection = connectionOf(form.values);
    const textOf = (name: string): string => (parameters.values[name] ?? '').trim();
    // Finds the first gap in the order of the needed parameters, but an empty name is reported
    // before it. One fault is told at a time.
    const missing = connections[connection].parameters.find((name) => !textOf(name));
    if (!form.values.SpanMachineDescription.trim()) return ['Description', 'missingFieldsError'];
    if (missing) return [missing, 'missingFieldsError'];
    // A serial machine only needs its five parameters filled in; the checks below are about
    // network addresses.
    if (connection === 'com') return undefined;
    const port = textOf('Port');
    // Written as a negated comparison so that NaN is refused as well, which a test for zero or
    // less would let through.
    if (port.length > MOST_OF_PORT || !(toInt(port) > 0)) return ['Port', 'incorrectDetailsError'];
    return textOf('IPAddress').length > MOST_OF_ADDRESS ? ['IPAddress', 'incorrectDetailsError'] : undefined;
  }

  /**
   * The order matters: faults come first, then his own confirmation, then the change of default,
   * and the supervisor last, so she is asked only about a save that will go ahead. Any refusal
   * returns with the machine still open and its entries intact.
   */
  async saveSpanMachine(): Promise<void> {
    const { action, core, open, tolka } = this;
    if (!open) return;
    const fault = this.validateSpanMachineDetails(open);
    if (fault) return this.refuseField(...fault);
    if (!(await core.showConfirmMessage('confirmSaving'))) return;
    const machine = valuesOf(open);
    // Looks among the other machines only, so saving the present default again raises no question
    // about replacing it.
    const former = this.#othersThan(machine).find(isDefault);
    if (machine.SpanMachineIsDefault && former) {
      const name = former.SpanMachineDescription;
      if (!(await core.showConfirmMessage('changeDefaultMachine', [name]))) return;
    }
    // A new machine was approved when it was added; asking here too would mean two approvals for
    // one machine.
    const needsApproval = !open.isNew && this.spanMachineManagementMode === Mode.approved;
    if (needsApproval && !(await this.#isAllowed('edit'))) return;
    // The machine, the approval and the demand are all written with the same tx, so they belong to
    // one save.
    const saved = await tolka.saveDocument(async (tx, save) => {
      await writeMachine(tx, save, machine);
      await this.#approvals.save(tx);
      const { SpanMachineDescription, SpanMachineDeviceModel, SpanMachineDeviceNumber } = machine;
      await save.demand(
        action.onConfirmSpanMachine(
          ...([tx, save.date, SpanMachineDescription] as const),
          ...([SpanMachineDeviceModel ?? '', SpanMachineDeviceNumber ?? ''] as const),
        ),
      );
      return true;
    });
    if (!saved) return;
    // Cleared before the page closes, so the values just saved no longer count as unsaved changes.
    this.open = undefined;
    await this.closePage();
    core.tell('savedSuccessfully');
    // Brings in the new row and any other machine that lost its default, and starts with fresh
    // approvals, so the next edit is asked for again.
    await this.reloadScreen();
  }

  /** One approval is good for all that is done until the list is read anew. */
  async #isAllowed(action: keyof typeof actions): Promise<boolean> {
    const { core } = this;
    const [Lan1, Lan2, Lan3] = actions[action];
    const names = {
      spanMachineActionDescLan1: Lan1,
      spanMachineActionDescLan2: Lan2,
      spanMachineActionDescLan3: Lan3,
    };
    // Adding and editing ask under the same code; only the action names in the JSON tell them
    // apart, in three languages.
    const approval = await this.#approvals.ask('ADDANDEDITSPAN', {
      messageCode: 'notAllowedToAdd',
      covers: 'all',
      ACCustomField4: core.getSetting('HHUserID', ''),
      ACCustomField9: JSON.stringify(names),
      reasons: 'ifWanted',
    });
    return approval !== undefined;
  }
}

/**
 * Stands below the class that uses it, which works because the methods run only after the module
 * has loaded.
 */
const isDefault = ({ SpanMachineIsDefault }: SpanMachine): boolean => SpanMachineIsDefault === 1;
