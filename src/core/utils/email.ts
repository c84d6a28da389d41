/** Catches typing errors; whether the address exists, only a letter can tell. */
export const validateEmail = (text: string): boolean =>
  /^[^\s@,;]+@[^\s@,;.]+(?:\.[^\s@,;.]+)+$/.test(text.trim());
