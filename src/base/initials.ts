/** Of two words the first letters, of a single one its first two: "Spring offer" is SO, "Bonus" is BO, "Tea: 5 % off" is TO. */
export function initials(name: string): string {
  const words = name.split(' ').filter((word) => /^\p{L}/u.test(word));
  const [first = '', second] = words.length > 0 ? words : name.split(' ').filter(Boolean);
  const letters = second ? [[...first][0], [...second][0]] : [...first].slice(0, 2);
  return letters.join('').toUpperCase();
}
