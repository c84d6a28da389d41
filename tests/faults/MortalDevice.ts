/** A device whose app can be killed at any moment, and goes on with what its disk held then. */
import { TestDevice } from '../../src/data/sync/testDevice.ts';
import { MemoryDisk } from '../../src/platform/storage/memoryStorage.ts';
import { isFull, STORAGE_FULL } from '../../src/platform/storage/Storage.ts';
import { useTerminal } from './terminal.ts';

interface Life {
  /** So many more things may be sent, received or written. */
  left: number;
  /** Told what the disk holds at the end. */
  end(disk: MemoryDisk): void;
}

export class MortalDevice extends TestDevice {
  /** Nothing more can be stored on it. */
  isFull = false;
  #life!: Life;
  /** What an upload has begun, for which nobody waits. */
  #following: Promise<unknown> | undefined;

  override async start(): Promise<void> {
    await super.start();
    const { disk } = this;
    const { core, einvoice, platform, sync } = this.app;
    const life: Life = { left: Number.POSITIVE_INFINITY, end: () => {} };
    this.#life = life;

    /** What a dead app still tries fails, and reaches neither its disk nor the company. */
    const live = () => {
      life.left--;
      if (life.left === 0) life.end(new MemoryDisk(disk));
      if (life.left <= 0) throw new TypeError('The app was killed');
    };
    const mortal =
      <Params extends unknown[], Result>(work: (...params: Params) => Promise<Result>) =>
      async (...params: Params): Promise<Result> => {
        live();
        const result = await work(...params);
        live();
        return result;
      };
    platform.fetch = mortal(platform.fetch);
    const save = disk.save.bind(disk);
    disk.save = mortal(async (...content) => {
      if (this.isFull) throw new DOMException('No room', 'QuotaExceededError');
      return save(...content);
    });
    disk.records.set = mortal(disk.records.set);
    disk.records.delete = mortal(disk.records.delete);

    // Nobody is there to read it, and the work would wait for ever.
    core.showMessage = async (message, params) => {
      throw new Error(`Refused: ${message} ${params ?? ''}`);
    };

    const sendQuietly = einvoice.sendQuietly.bind(einvoice);
    einvoice.sendQuietly = async () => {
      if (life.left > 0) this.#following = sendQuietly();
    };

    useTerminal(this.app);
    await sync.resume();
    await sync.readMasterData();
  }

  /** Does the work. The app may die over it, after so many things: then it is started again. Answers whether it was. */
  async attempt(work: () => Promise<unknown>, dieAfter = Number.POSITIVE_INFINITY): Promise<boolean> {
    const life = this.#life;
    life.left = dieAfter;
    const killed = new Promise<MemoryDisk>((resolve) => {
      life.end = resolve;
    });
    const worked = work()
      .then(async () => void (await this.#following))
      .catch((error) => {
        if (life.left <= 0) return killed;
        if (this.isFull && (isFull(error) || String(error).includes(STORAGE_FULL))) return undefined;
        throw error;
      });
    const left = await Promise.race([killed, worked]);
    if (!left) {
      life.left = Number.POSITIVE_INFINITY;
      return false;
    }
    const dead = this.app;
    this.disk = left;
    await this.start();
    await dead.data.close();
    return true;
  }
}
