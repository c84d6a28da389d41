/** Of two words the first letters, of a single one its first two: "Spring offer" is SO, "Bonus" is BO. */
export function initials(name: string): string {
  const [first = '', second] = name.split(' ').filter(Boolean);
  const letters = second ? [[...first][0], [...second][0]] : [...first].slice(0, 2);
  return letters.join('').toUpperCase();
}
