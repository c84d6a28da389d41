/** The company packs texts of several lines in Base64, written in UTF-8. */
export const textOfBase64 = (packed: string): string =>
  new TextDecoder().decode(Uint8Array.from(atob(packed), (character) => character.charCodeAt(0)));
