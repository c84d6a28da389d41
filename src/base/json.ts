/** JSON that others have written, such as parameters of devices. What is no object, or cannot be read, holds nothing. */
export function readObject(text: string | null | undefined): Record<string, unknown> {
  try {
    const read: unknown = JSON.parse(text || '{}');
    return typeof read === 'object' && !Array.isArray(read) ? { ...read } : {};
  } catch {
    return {};
  }
}
