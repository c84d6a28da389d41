/** Who really buys at a counter, whose account stands for all of its customers. The company keeps them. */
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
