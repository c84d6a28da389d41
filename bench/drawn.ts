/** Until the page has changed there and is laid out. */
export async function drawn(selector: string, work: () => unknown): Promise<void> {
  // Observing starts before the work does, so even an immediate change is noticed.
  const changed = new Promise<void>((resolve) => {
    const before = document.querySelector(selector);
    const text = before?.textContent;
    const observer = new MutationObserver(() => {
      const now = document.querySelector(selector);
      // A new element counts even with the same text; a missing one does not.
      if (!now || (now === before && now.textContent === text)) return;
      observer.disconnect();
      resolve();
    });
    observer.observe(document.body, { childList: true, characterData: true, subtree: true });
  });
  void work();
  await changed;
  // Reading a size forces the layout, which thereby falls within the measured time.
  document.body.getBoundingClientRect();
}
