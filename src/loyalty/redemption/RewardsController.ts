/** What both screens of the technicians' rewards share: one is about the customer who is visited, the other about all. */
import { diffDays } from '../../base/dates.ts';
import { notedPayouts, type Payout } from '../../core/product/notedPayouts.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { findNoted, pay, reject, report, takeBack } from './payRewards.ts';
import { documentOf } from './queries.ts';
import { Rewards, type RewardsAsked, type Standing } from './Rewards.ts';
import type { ToldRequest } from './readRequests.ts';
import texts from './texts.ts';

/** Who stands before a technician waits for his thumb. */
const SECONDS_BETWEEN_READS = 5;

/** What waits for him, and what that begins with. */
const NEXT: readonly Standing[] = ['nowhere', 'unnumbered', 'open'];

/** What others may change at any moment. */
const CHANGING: readonly Standing[] = ['unheard', 'paid', 'back', 'ofAnother'];

export abstract class RewardsController<Config extends object = object> extends ScreenController<Config> {
  readonly rewards = new Rewards(this.app);
  /** By its id, since each answer of the service brings new records. */
  #marked: string | undefined;
  #seconds = 0;
  #isReading = false;

  /** He is at the customer, and can hand something over. */
  get mayPay(): boolean {
    return true;
  }
  get mayReject(): boolean {
    return this.tolka.getSetting('AllowRedemptionRequestCancellation', 0) === 1;
  }

  /** Whether the list is about his customer, which then need not be named. */
  abstract isHere(request: ToldRequest): boolean;
  protected abstract asked(): RewardsAsked | Promise<RewardsAsked>;

  get reward(): ToldRequest | undefined {
    const { requests } = this.rewards;
    return requests.find(({ RequestID }) => RequestID === this.#marked);
  }

  /** When it was asked for: of an earlier day the day counts. */
  timeOf({ RequestDateTime }: ToldRequest): string {
    const at = new Date(RequestDateTime);
    return this.utils.toLocalizationString(at, diffDays(this.now(), at) === 0);
  }

  protected async readRewards(): Promise<void> {
    if (this.#isReading) return;
    this.#isReading = true;
    const before = notedPayouts(this.core);
    try {
      await this.rewards.read(await this.asked());
    } finally {
      this.#isReading = false;
      this.#seconds = 0;
    }
    // What is next to be done is at hand.
    const { requests } = this.rewards;
    for (const standing of NEXT)
      this.#marked ??= requests.find((one) => this.rewards.standingOf(one) === standing)?.RequestID;
    this.core.redraw();
    this.run(() => this.#tellLost(before));
  }

  /** The service is asked when it is time for that. */
  onPanelChange(): Promise<void> {
    return this.rewards.readHere();
  }

  /** Technicians confirm on their own phones. */
  async refreshIntervalPerSecound(): Promise<void> {
    const isWaiting = this.rewards.requests.some((one) => CHANGING.includes(this.rewards.standingOf(one)));
    if (isWaiting && ++this.#seconds >= SECONDS_BETWEEN_READS) await this.readRewards();
  }

  onRedemptiontListItemTap({ record }: Pick<RecordTap<ToldRequest>, 'record'>): void {
    this.#marked = record.RequestID;
  }

  async onRedeemRefreshLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'refresh') return this.core.busy('CheckRequests', () => this.readRewards());
    if (key === 'sync') {
      await this.core.addPanelModal('core-synchronization', { width: '90%' });
      return this.readRewards();
    }
    const { reward } = this;
    if (!reward) return;
    const params = [this.rewards.nameOf(reward), this.rewards.technicianOf(reward)];
    if (key === 'pay') await this.#pay(reward, params);
    if (key === 'reject') await this.#reject(reward, params);
    if (key === 'print') await this.#print(reward);
    if (key === 'abort' && (await this.core.showConfirmMessage('AbortRequest', params))) {
      // The technician may have confirmed it meanwhile.
      if (this.reward && this.rewards.standingOf(this.reward) === 'redeemed')
        return this.core.showMessage('differentStatusRedeemed', params);
      await takeBack(this.app, reward);
      this.#report(reward);
    }
  }

  async #pay(reward: ToldRequest, params: readonly string[]): Promise<void> {
    const yesText = this.text(reward.IsGiveaway ? texts.give : texts.pay);
    if (!(await this.core.showConfirmMessage('RequestOperationList', params, { yesText }))) return;
    if (await pay(this.app, reward)) this.#report(reward);
  }

  /** Nobody waits for the service: what he has done is noted. */
  #report(reward: ToldRequest): void {
    this.run(async () => {
      await this.rewards.readHere();
      this.core.redraw();
      await report(this.app, reward);
      await this.readRewards();
    });
  }

  /** Others act as well: he is told when he has given something in vain, or taken back what is not his any more. */
  async #tellLost(before: readonly Payout[]): Promise<void> {
    const { rewards } = this;
    for (const payout of before) {
      const latest = rewards.requests.find(({ RequestID }) => RequestID === payout.RequestID);
      if (!latest || findNoted(this.core, latest)) continue;
      const isPaid = rewards.isPaidHere(latest);
      const params = [rewards.nameOf(latest), rewards.technicianOf(latest)];
      if (payout.isBack && isPaid) await this.core.showMessage('differentStatusRedeemed', params);
      // With another phone he has taken it back himself.
      if (!payout.isBack && !payout.isFromElsewhere && !isPaid)
        await this.core.showMessage('differentStatusInProcess', params);
    }
  }

  async #reject(reward: ToldRequest, params: readonly string[]): Promise<void> {
    if (!(await this.core.showConfirmMessage('RedemptionRejection', params))) return;
    const isHeard = await this.core.busy('uploadUpdate', () => reject(this.app, reward));
    await this.readRewards();
    if (!isHeard && this.rewards.standingOf(this.reward ?? reward) === 'open')
      await this.core.showMessage('rewardUntold');
  }

  async #print({ RequestID }: ToldRequest): Promise<void> {
    const document = await this.data.transaction((tx) => documentOf(tx, RequestID));
    const { VouPrivilegPrintDraft } = this.tolka;
    if (!document || !(await this.tolka.getVouPri(document.VoucherCode, VouPrivilegPrintDraft)))
      return this.core.showMessage('NoPrivilegeToAccess');
    await this.app.printing.print({ ...document, RequestID });
  }
}
