/** Where the pictures of an album were taken: at a customer, or at another place, which is marked on a map and has a note. */
import type { ScreenController } from '../../../core/screens/ScreenController.ts';
import type { Customer } from '../../../data/tables/customers.ts';

type CustomerNames = Pick<
  Customer,
  'CustomerDescLan1' | 'CustomerDescLan2' | 'CustomerDescLan3' | 'CustomerDescLan4'
>;

/** As the header of an album has it, with the customer's names and the address to show. */
export interface AlbumPlace extends CustomerNames {
  /** Null for another place. */
  CustomerID: number | null;
  /** What kind of place it is, or how to find it. Null for a customer. */
  SideImageLocationNote: string | null;
  SideImageSelectedLatitude: number | null;
  SideImageSelectedLongitude: number | null;
  /** Null where nobody knows the street, or nobody could be asked. */
  SideImageLocationAddress: string | null;
}

/** Asks where an album belongs. Answers nothing when the user leaves it as it is. */
export async function askAlbumPlace(
  { core }: ScreenController,
  _current?: AlbumPlace,
): Promise<AlbumPlace | undefined> {
  const customer = await core.addPanelModal('tolka-customerlist', {
    isSideImage: 1,
    width: '100%',
    height: '100%',
  });
  return customer && placeOfCustomer(customer);
}

/** The album of a customer. */
export const placeOfCustomer = ({
  CustomerID,
  CustomerDescLan1,
  CustomerDescLan2,
  CustomerDescLan3,
  CustomerDescLan4,
}: CustomerNames & Pick<Customer, 'CustomerID'>): AlbumPlace => ({
  CustomerID,
  CustomerDescLan1,
  CustomerDescLan2,
  CustomerDescLan3,
  CustomerDescLan4,
  SideImageLocationNote: null,
  SideImageSelectedLatitude: null,
  SideImageSelectedLongitude: null,
  SideImageLocationAddress: null,
});
