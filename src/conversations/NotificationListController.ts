/**
 * Where people of the company write to each other: the list of their conversations, and above it the one that is open. While it is in
 * sight it follows the company by itself. Without a network it shows what was told last, and keeps what is written.
 */
import { ScreenController } from '../core/screens/ScreenController.ts';
import { tellWhy } from '../data/outcomes.ts';
import type { KeyTap } from '../kit/label.ts';
import type { RecordTap } from '../kit/list.ts';
import { searchBy } from '../kit/search.ts';
import type { Conversations, ListedConversation, Message } from './Conversations.ts';
import { type Conversation, findConversation } from './messages.ts';
import { isWritten, type Letter, type Outbox } from './Outbox.ts';
import texts from './texts.ts';

/** The milliseconds between two looks for something new: few while people write to each other, more and more when nothing comes. */
const PAUSE = { shortest: 5000, longest: 30_000, growth: 1.5 };
/** Of a long conversation so many messages are drawn, and as many more with each tap. */
const SHOWN = 50;
/** The longest side of a picture, in pixels: what stands on a price tag can be read, and it goes over a bad connection. */
const PICTURE = 1024;

/** One in the list. A new one is known here alone until its first message has arrived. */
export type Listed = Conversation & Partial<ListedConversation> & { letter?: Letter | undefined };

export class NotificationListController extends ScreenController {
  outbox!: Outbox;

  /** True until the first conversations are there. */
  isLoading = true;
  /** The conversation that is open, with what is written in it. */
  open: Letter | undefined;
  shown = SHOWN;
  /** The chosen kind of message; it holds until he leaves the conversation. */
  NotificationTypeID: number | undefined;

  #search = '';
  #timer: ReturnType<typeof setTimeout> | undefined;
  #pause = PAUSE.shortest;
  #isClosed = false;

  async initPanel(): Promise<void> {
    this.openPage({ name: 'conversations' });
    await this.#begin(await this.app.conversations.outbox());
    this.run(() => this.refresh());
  }

  async #begin(outbox: Outbox): Promise<void> {
    this.outbox = outbox;
    await this.company.takeUp();
    this.isLoading = this.company.listed.length === 0;
  }

  get company(): Conversations {
    return this.outbox.company;
  }

  onRemovePanel(): void {
    this.#isClosed = true;
    clearTimeout(this.#timer);
    this.company.putAway();
  }

  // What the company tells ----------------------------------------------------------------------------------------------

  /** Asks for all that is in sight, and sends what waits. */
  async refresh(): Promise<void> {
    clearTimeout(this.#timer);
    try {
      await this.#followOwner();
      const { company, open, outbox } = this;
      if (!(await company.refreshPeople()) || !company.me) return;
      const isSeen = () => this.#isSeen && this.open === open;
      // He waits for these.
      if (open && !company.messagesOf(open)) await company.refreshMessages(open, isSeen);
      await company.refreshList();
      this.#tellPeople();
      if (open && company.hasMore(open)) await company.refreshMessages(open, isSeen);
      if (!company.failure) await outbox.deliver();
    } finally {
      this.isLoading = false;
      this.#lookSoon();
    }
  }

  /** The device may go to another salesman while this is open. */
  async #followOwner(): Promise<void> {
    const outbox = await this.app.conversations.outbox();
    if (outbox === this.outbox) return;
    if (this.open) await this.closePage();
    this.open = undefined;
    await this.#begin(outbox);
  }

  /** No other screen has opened above, and the app is in sight. */
  get #isSeen(): boolean {
    return this.core.activePanel === this && this.device.isInSight;
  }

  /** Where the company lets nobody write to him, nothing new comes. */
  #lookSoon(): void {
    clearTimeout(this.#timer);
    if (!this.#isClosed && !this.company.isNobody)
      this.#timer = setTimeout(() => this.run(() => this.#look()), this.#pause);
  }

  /** Such as after a message, which wants an answer. */
  #expectNews(): void {
    this.#pause = PAUSE.shortest;
    this.#lookSoon();
  }

  async #look(): Promise<void> {
    const { company, open, outbox } = this;
    const { failure } = company;
    // Nobody is asked meanwhile, and afterwards nobody should wait.
    if (!this.#isSeen || (failure && !this.device.isOnline)) return this.#expectNews();
    this.#pause = Math.min(this.#pause * PAUSE.growth, PAUSE.longest);
    const isBehind = failure || outbox.isWaiting || (open && company.hasMore(open));
    const hasNews = !isBehind && (await company.hasNews());
    if (hasNews) this.#pause = PAUSE.shortest;
    if (isBehind || hasNews) await this.refresh();
    else this.#lookSoon();
  }

  pushNotification(): Promise<void> {
    return this.refresh();
  }

  // The list ------------------------------------------------------------------------------------------------------------

  get conversations(): Listed[] {
    return searchBy<Listed>((one) => [this.namesOf(one)])(this.#search)(this.#all);
  }

  /** What the company does not have comes first: new conversations, then those where a message waits. */
  get #all(): Listed[] {
    const { listed } = this.company;
    const letters = new Map(this.outbox.letters.map((letter) => [letter.NotificationSession, letter]));
    const known = new Set(listed.map(({ NotificationSession }) => NotificationSession));
    const begun = [...letters.values()].filter(({ NotificationSession }) => !known.has(NotificationSession));
    const told = listed.map((one): Listed => ({ ...one, letter: letters.get(one.NotificationSession) }));
    const waits = ({ letter }: Listed) => Number((letter?.sent.length ?? 0) > 0);
    return [...begun.map((letter) => ({ ...letter, letter })), ...told.sort((a, b) => waits(b) - waits(a))];
  }

  nameOf(userId: number): string {
    const user = this.company.users.find(({ UserID }) => UserID === userId);
    return user ? this.lan(user, 'UserName') : this.text(texts.formerColleague);
  }

  namesOf({ people }: Conversation): string {
    return this.utils.series(people.map((id) => this.nameOf(id))) || this.text(texts.formerColleague);
  }

  geTitlebarSearchData(text: string): void {
    this.#search = text;
  }

  onTitlebarButtonTap(key: string): unknown {
    return key === 'refresh' ? this.refresh() : undefined;
  }

  async onNotificationButtonLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'Refresh') await this.refresh();
    if (key === 'Add') await this.#chooseReceivers();
  }

  async #chooseReceivers(): Promise<void> {
    const { company, core } = this;
    if (company.users.length === 0) await this.refresh();
    if (company.users.length === 0) return void (company.failure && (await tellWhy(core, company.failure)));
    const people = await this.tolka.showSearchableMenuList({
      title: this.text(texts.people),
      rows: company.users,
      valueField: 'UserID',
      displayField: 'UserName',
      more: (user) => this.lan(user, 'UserDesc'),
      isMultiSelection: true,
    });
    if (!people) return;
    if (people.length === 0) return core.showMessage('nobodyChosen');
    // A group may be another one each time. With one colleague it goes on where it was, also if that was never sent.
    const known = people.length === 1 ? findConversation<Conversation>(this.#all, people) : undefined;
    await this.#openConversation(known ?? { NotificationSession: crypto.randomUUID(), people });
  }

  onNotificationListItemTap({ record }: Pick<RecordTap<Listed>, 'record'>): Promise<void> {
    return this.#openConversation(record);
  }

  // One conversation ----------------------------------------------------------------------------------------------------

  /** Whom he writes to and where always change together. */
  async #openConversation(conversation: Conversation): Promise<void> {
    this.open = this.outbox.of(conversation);
    this.shown = SHOWN;
    const { types } = this.company;
    this.NotificationTypeID = types.length === 1 ? types[0]!.NotificationTypeID : undefined;
    const titlebar = { title: this.namesOf(conversation) };
    // From the list beside one conversation another one takes its place.
    if (this.page?.name === 'messages') this.titlebar = titlebar;
    else this.openPage({ name: 'messages', titlebar });
    if (this.core.deviceType === 'Desktop') this.focusField('MessageText');
    this.#pause = PAUSE.shortest;
    await this.refresh();
  }

  changeLanguage(): void {
    this.#tellPeople();
  }

  /** Before he writes on he sees who reads it. */
  #tellPeople(): void {
    if (!this.open) return;
    this.open.people = this.company.peopleOf(this.open);
    this.titlebar = { title: this.namesOf(this.open) };
  }

  onBackButtonTap(): boolean {
    if (this.open) {
      this.open = undefined;
      this.run(() => this.refresh());
    }
    return false;
  }

  /** Nothing as long as the company has not told them. */
  get messages(): readonly Message[] | undefined {
    return this.open && this.company.messagesOf(this.open);
  }

  /** He has asked for them, and reads there. */
  get showsEarlier(): boolean {
    return this.shown > SHOWN;
  }

  /** Called with each letter, so that nothing is lost. */
  write(MessageText: string): void {
    if (this.open) this.outbox.write(this.open, { MessageText });
  }

  async onNotificationDetailsBottomLabelTap({ element, key }: KeyTap): Promise<void> {
    const { open, outbox } = this;
    if (!open) return;
    const [name, type] = key.split('_');
    if (name === 'Action') this.NotificationTypeID = Number(type);
    if (name === 'Camera') await this.#takePicture(open);
    if (name === 'dropPicture') outbox.write(open, { ImageSrc: null });
    if (name === 'SendMessage') await this.#send(open, element);
  }

  async #takePicture(letter: Letter): Promise<void> {
    const taken = await this.device.getCameraPictureFoil({ width: PICTURE, height: PICTURE });
    if (!taken) return;
    if (!taken.ok) return this.core.showMessage(taken.message);
    this.outbox.write(letter, { ImageSrc: `data:image/jpeg;base64,${taken.data}` });
  }

  async #send(letter: Letter, anchor: Element | undefined): Promise<void> {
    if (!isWritten(letter.entry)) return this.focusField('MessageText');
    this.NotificationTypeID ??= await this.#askType(anchor);
    if (this.NotificationTypeID === undefined) return;
    this.outbox.post(letter, this.NotificationTypeID);
    this.shown = SHOWN;
    this.#expectNews();
    await this.outbox.deliver();
  }

  async #askType(anchor: Element | undefined): Promise<number | undefined> {
    const { types } = this.company;
    if (types.length === 0) return void (await this.core.showMessage('noMessageTypes'));
    const chosen = await this.core.showMenuList({
      anchor,
      title: this.text(texts.type),
      rows: types,
      valueField: 'NotificationTypeID',
      displayField: 'NotificationTypeDesc',
    });
    return chosen?.NotificationTypeID;
  }

  /** On a message that is not sent yet, or that holds a picture; or above all of them. */
  async onItemListLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'earlier') this.shown += SHOWN;
    const { open, outbox } = this;
    const [name = ''] = key.split(' ', 1);
    const id = key.slice(name.length + 1);
    const message = open?.sent.find(({ NotificationID }) => NotificationID === id);
    if (open && message && name === 'tryAgain') await outbox.tryAgain(open, message);
    if (open && message && name === 'change') outbox.takeBack(open, message);
    const shown = message ?? this.messages?.find(({ NotificationID }) => NotificationID === id);
    if (shown?.ImageSrc && name === 'picture')
      await this.core.addPanelModal('core-fullimage', { isResource: true, PictureID: shown.ImageSrc });
  }
}
