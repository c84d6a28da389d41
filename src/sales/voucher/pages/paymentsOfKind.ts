/** The payments of one kind, such as cheques. */
export { default } from '../../payment/pages/PaymentLines.ts';
