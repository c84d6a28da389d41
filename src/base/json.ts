/** An object that others have written as JSON. Whatever else there is, such as a list or an error page, is none. */
export function objectIn<Read extends object>(text: string): Read | undefined {
  try {
    const read: unknown = JSON.parse(text);
    return typeof read === 'object' && read !== null && !Array.isArray(read) ? (read as Read) : undefined;
  } catch {
    return undefined;
  }
}

/** The same for parameters of devices and the like: where there is none, it holds nothing. */
export const readObject = (text: string | null | undefined): Record<string, unknown> => ({
  ...objectIn(text || '{}'),
});
