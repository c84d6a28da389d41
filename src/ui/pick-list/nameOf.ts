import type { ScreenController } from '../../core/screens/ScreenController.ts';

/** What lists show of a record: a field of it, or its text in the user's language. */
export function nameOf(screen: ScreenController, row: object, displayField: string): string {
  const value = (row as Record<string, unknown>)[displayField];
  return displayField in row ? String(value ?? '') : screen.lan(row, displayField);
}
