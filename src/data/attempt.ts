/** Work on the device that may fail. A failure is a value with the platform's own words. */
export type Attempt = { ok: true } | { ok: false; message: string };

export async function attempt(work: () => Promise<unknown>): Promise<Attempt> {
  try {
    await work();
    return { ok: true };
  } catch (error) {
    return { ok: false, message: messageOf(error) };
  }
}

export const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));
