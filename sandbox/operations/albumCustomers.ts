/** Customers of other salesmen, in whose shops a merchandiser may take pictures as well. */
import { areas } from '../demo/shops.ts';
import { operations } from '../operation.ts';
import { customersOfOthers } from '../standbyCustomers.ts';

export default operations(() => ({
  GetSideImageOnlineCustomers: () => ({
    success: true,
    data: customersOfOthers().map((customer) => {
      const [GeoDescLan1, GeoDescLan2, GeoDescLan3] =
        areas.find(({ id }) => id === customer.GeoID)?.name ?? [];
      return { ...customer, GeoDescLan1, GeoDescLan2, GeoDescLan3 };
    }),
  }),
}));
