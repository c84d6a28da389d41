/** Streams come in parts of some 64 KB. Where each part costs a message or a request, larger ones are much faster. */
const LARGE = 1 << 20;

/** The same bytes in fewer parts. Each is valid until the next is asked for. */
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

