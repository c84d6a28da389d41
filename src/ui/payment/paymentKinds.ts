/** The numbers by which the company and its documents know the kinds of payments. */
export const CASH = 1;
export const CHEQUE = 2;
export const CREDIT_CARD = 3;
export const ATM = 4;
export const WIRE_TRANSFER = 5;
export const WALLET = 8;
export const HALA = 9;
export const LOYALTY_POINTS = 11;
export const TAMARA = 12;
export const GEIDEA = 13;
export const GEIDEA_NEARPAY = 34;
export const SPAN = 35;
export const ADVANCE_NOTE = 69;
