/** What payments are taken with besides this app. Only a native shell joins such devices to it. */

/** Terminal apps for cards, beside this one on the same device. */
export interface CardTerminals {
  /** Hands over a command, which is refused in the terminal's own words. What comes of it is told later, by an answer. */
  send(command: string, request: readonly unknown[]): Promise<void>;
  /** From now on these answers come here, and no longer to who has listened before. */
  listen(answers: Readonly<Record<string, (...texts: string[]) => void>>): void;
}

/** Each answers in a form of its own, or fails in its own words. */
export interface PaymentDevices {
  momkinInitialize(accessKey: string, value: string): Promise<unknown>;
  momkinCheckEligibility(): Promise<unknown>;
  momkinRequestInstallPermission(): Promise<unknown>;
  momkinInstallApps(): Promise<unknown>;
  momkinUpdateApps(): Promise<unknown>;
  momkinForceUpdate(): Promise<unknown>;
  momkinGetTransactions(from: Date, to: Date): Promise<unknown>;
  momkinPay(amount: number): Promise<unknown>;
  /** On a card machine of the counter, reached over a serial port or the network. */
  spanPayment(request: object): Promise<unknown>;
  openCashDrawer(): Promise<unknown>;
}
