/** For work outside of the app that may never answer: the promise fails with these words after so many milliseconds. */
export function inTime<Result>(work: Promise<Result>, milliseconds: number, words: string): Promise<Result> {
  let timer: ReturnType<typeof setTimeout>;
  const silence = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(words)), milliseconds);
  });
  return Promise.race([work, silence]).finally(() => clearTimeout(timer));
}
