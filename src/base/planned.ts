/** Screens that are still to come, and are asked for already. */

type Built = keyof Screens | `${keyof Screens}.${string}`;

/**
 * The code of such a screen. Until it is there, opening it tells the user so. From then on the compiler points at this
 * place: the code alone opens it, and what it is opened with is checked.
 *
 *   core.addPanel(planned('sales-invoice'), { CustomerID })
 */
export const planned = <Code extends string>(
  code: Code extends Built ? 'This screen is there now: open it by its code alone' : Code,
): string => code;
