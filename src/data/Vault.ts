/**
 * Keys and tokens lie encrypted in the database (`app.data.vault`): whoever gets at its files reads nothing. The key is the browser's, which
 * gives it to nobody. The company sends them readable; every download and every start encrypts what is not.
 *
 *   ZatcaToken: sealed, // in the definition of a table
 *   const token = await data.vault.open(owner.ZatcaToken); // right before it is used, and outside of transactions
 */
import { base64Of, bytesOfBase64 } from '../base/encodings.ts';
import type { Records } from '../platform/storage/Storage.ts';
import type { DataController } from './DataController.ts';
import { sql } from './sql.ts';
import { sealedColumns } from './tables/index.ts';

/** The texts of such a column that lie readable. */
const readable = sealedColumns.map(({ table, column }) => ({
  change: `UPDATE ${table} SET ${column} = ? WHERE ${column} = ?`,
  texts: sql<{ text: string }>`
    SELECT DISTINCT ${column} AS text FROM ${table} WHERE ${column} > '' AND ${column} NOT LIKE 'sealed:%'`,
}));

const NAME = 'vault';
/** What is encrypted begins with it. */
const MARK = 'sealed:';
const CIPHER = 'AES-GCM';
/** The length of what makes each text another one, in bytes. */
const NONCE = 12;

export class Vault {
  #records: Records;
  #key: Promise<CryptoKey> | undefined;

  constructor(records: Records) {
    this.#records = records;
  }

  get #opened(): Promise<CryptoKey> {
    this.#key ??= this.#readKey().catch((error) => {
      this.#key = undefined;
      throw error;
    });
    return this.#key;
  }

  async #readKey(): Promise<CryptoKey> {
    const known = (await this.#records.get(NAME)) as { key: CryptoKey } | undefined;
    if (known) return known.key;
    const key = await crypto.subtle.generateKey({ name: CIPHER, length: 256 }, false, ['encrypt', 'decrypt']);
    await this.#records.set(NAME, { key });
    return key;
  }

  async seal(text: string): Promise<string> {
    const iv = crypto.getRandomValues(new Uint8Array(NONCE));
    const content = new TextEncoder().encode(text);
    const hidden = new Uint8Array(
      await crypto.subtle.encrypt({ name: CIPHER, iv }, await this.#opened, content),
    );
    const whole = new Uint8Array(NONCE + hidden.length);
    whole.set(iv);
    whole.set(hidden, NONCE);
    return MARK + base64Of(whole);
  }

  /** Nothing where the browser has lost the key: the next download brings the text again. */
  async open(text: string | null | undefined): Promise<string | null> {
    if (!text?.startsWith(MARK)) return text ?? null;
    const whole = bytesOfBase64(text.slice(MARK.length));
    try {
      const cipher = { name: CIPHER, iv: whole.slice(0, NONCE) };
      return new TextDecoder().decode(
        await crypto.subtle.decrypt(cipher, await this.#opened, whole.slice(NONCE)),
      );
    } catch {
      return null;
    }
  }

  /** Encrypts what lies readable in the columns that are `sealed`. What was there is overwritten on the disk, and not only freed. */
  async sealAll(data: DataController): Promise<void> {
    for (const { change, texts } of readable) {
      const found = await data.transaction((tx) => tx.getData(texts));
      if (found.length === 0) continue;
      const changes = await Promise.all(
        found.map(async ({ text }) => [await this.seal(text), text] as const),
      );
      await data.transaction(async (tx) => {
        await tx.executeSql('PRAGMA secure_delete = ON');
        await tx.executeEach(change, changes);
        await tx.executeSql('PRAGMA secure_delete = OFF');
      });
    }
  }
}
