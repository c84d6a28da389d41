/** Reads the fields of a stream one after the other. Numbers begin with their lowest byte. */
import { base64Of, bytesOfBase64 } from '../../base/encodings.ts';

/** After so many bits the length of a text ends, whatever its last byte says. */
const LENGTH_BITS = 35;

const utf8 = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true });

/**
 * Whole numbers never fail: what lies behind the end counts as zeros. Whoever reads as many parts as a number says looks at `isAtEnd`, since
 * the number may be damaged.
 */
export class BinaryReader {
  readonly #bytes: Uint8Array;
  #position = 0;

  constructor(packed: string) {
    this.#bytes = bytesOfBase64(packed);
  }

  get isAtEnd(): boolean {
    return this.#position >= this.#bytes.length;
  }

  ReadBoolean = (): boolean => this.ReadByte() !== 0;
  /** From -128 to 127. */
  ReadByte = (): number => this.#next(1).getInt8(0);
  ReadUInt8 = (): number => this.#next(1).getUint8(0);
  ReadInt16 = (): number => this.#next(2).getInt16(0, true);
  ReadUInt16 = (): number => this.#next(2).getUint16(0, true);
  ReadInt32 = (): number => this.#next(4).getInt32(0, true);
  ReadUInt32 = (): number => this.#next(4).getUint32(0, true);
  ReadSingle = (): number => this.#whole(4).getFloat32(0, true);
  ReadDouble = (): number => this.#whole(8).getFloat64(0, true);

  /** A text begins with its length in bytes, seven bits in each byte; the eighth says that another one follows. */
  ReadString(): string {
    let length = 0;
    for (let bits = 0; bits < LENGTH_BITS; bits += 7) {
      const byte = this.ReadUInt8();
      length += (byte & 0x7f) * 2 ** bits;
      if (byte < 0x80) break;
    }
    return utf8.decode(this.#whole(length));
  }

  /** The next bytes as Base64, or as many of them as there are. */
  ReadBytes(count: number): string {
    const start = this.#position;
    this.#position += Math.max(0, count);
    return base64Of(this.#bytes.subarray(start, this.#position));
  }

  seek(position: number): void {
    if (position > this.#bytes.length) throw new RangeError(OUT_OF_BOUND);
    this.#position = position;
  }

  getPosition = (): number => this.#position;
  getSize = (): number => this.#bytes.length;

  #next(size: number): DataView {
    const field = new Uint8Array(size);
    field.set(this.#bytes.subarray(this.#position, this.#position + size));
    this.#position += size;
    return new DataView(field.buffer);
  }

  #whole(size: number): DataView {
    if (this.#position + size > this.#bytes.length) throw new RangeError(OUT_OF_BOUND);
    return this.#next(size);
  }
}

const OUT_OF_BOUND = 'Index out of bound';
