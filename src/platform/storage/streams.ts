/** Reading streams of bytes part by part. */

const LARGE = 1 << 20;

/** The parts of a stream: not every browser can iterate over one. */
export async function* partsOf(stream: ReadableStream<Uint8Array>): AsyncGenerator<Uint8Array<ArrayBuffer>> {
  const reader = stream.getReader();
  for (let next = await reader.read(); !next.done; next = await reader.read()) {
    yield next.value as Uint8Array<ArrayBuffer>;
  }
}

/**
 * Puts the parts of a stream together to fewer ones. Streams come in parts of some 64 KB; where each costs a message or a request,
 * large ones are much faster. A part is valid until the next is asked for.
 */
export async function* inLargeParts(
  content: AsyncIterable<Uint8Array>,
): AsyncGenerator<Uint8Array<ArrayBuffer>> {
  const large = new Uint8Array(LARGE);
  let length = 0;
  for await (let part of content) {
    while (part.length > 0) {
      const taken = part.subarray(0, LARGE - length);
      large.set(taken, length);
      length += taken.length;
      part = part.subarray(taken.length);
      if (length < LARGE) continue;
      yield large;
      length = 0;
    }
  }
  if (length > 0) yield large.subarray(0, length);
}
