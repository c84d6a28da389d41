/** Who really buys at a counter, whose account stands for all of its customers. The company keeps them. */
import { int, text } from '../../../data/tables/table.ts';

export interface EndCustomer {
  /** Not there before the company has registered him. */
  POSCustomerID?: number;
  POSCustomerName: string;
  POSCustomerMobileNo: string;
  POSCustomerAddress: string;
  /** His e-mail address, his age, and "0" for a man or "1" for a woman. */
  POSCustomerCustom1: string;
  POSCustomerCustom2: string;
  POSCustomerCustom3: string;
  CustomerVatNumber: string;
}

export const MALE = '0';
export const FEMALE = '1';

export const nobody: Readonly<EndCustomer> = {
  POSCustomerName: '',
  POSCustomerMobileNo: '',
  POSCustomerAddress: '',
  POSCustomerCustom1: '',
  POSCustomerCustom2: '',
  POSCustomerCustom3: MALE,
  CustomerVatNumber: '',
};

/** As the company answers them: what it does not know of a buyer is empty. */
export const endCustomers = {
  columns: {
    POSCustomerID: int,
    POSCustomerName: text,
    POSCustomerMobileNo: text,
    POSCustomerAddress: text,
    POSCustomerCustom1: text,
    POSCustomerCustom2: text,
    POSCustomerCustom3: text,
    CustomerVatNumber: text,
  },
};
