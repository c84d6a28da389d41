/** `sumOf(lines, ({ ItemQty }) => ItemQty)`. */
export const sumOf = <Row>(rows: readonly Row[], value: (row: Row, index: number) => number): number =>
  rows.reduce((sum, row, index) => sum + value(row, index), 0);
