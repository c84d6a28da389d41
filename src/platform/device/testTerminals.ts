/** Terminal apps as tests need them: they write down what they are asked, and answer what and when a test wants. */
import type { CardTerminals } from './terminals.ts';

export class TestTerminals implements CardTerminals {
  commands: [command: string, ...request: unknown[]][] = [];
  /** Refuses all commands with these words. */
  refusal: string | undefined;
  #answers = new Map<string, (...texts: string[]) => void>();

  async send(command: string, request: readonly unknown[]): Promise<void> {
    if (this.refusal) throw new Error(this.refusal);
    this.commands.push([command, ...request]);
  }

  listen(answers: Parameters<CardTerminals['listen']>[0]): void {
    for (const [name, hear] of Object.entries(answers)) this.#answers.set(name, hear);
  }

  answer(name: string, ...texts: string[]): void {
    this.#answers.get(name)?.(...texts);
  }
}
