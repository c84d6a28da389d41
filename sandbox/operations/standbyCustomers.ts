/** Customers of other salesmen, who can be taken over for a visit. */
import { areas } from '../demo/shops.ts';
import { operations, received } from '../operation.ts';
import { customersOfOthers, TAKEN_OVER } from '../standbyCustomers.ts';

export default operations(({ records, changed }) => ({
  GetOwnerStandbyCustomers: ({ toownerid }) => ({
    success: true,
    data: customersOfOthers(Number(toownerid)),
  }),

  /** The areas in which they lie, with all that these belong to; the largest first. */
  GetOwnerStandbyCustomersGeos: ({ toownerid }) => {
    // Starts with the areas in which the customers themselves lie.
    const wanted = new Set(customersOfOthers(Number(toownerid)).map(({ GeoID }) => GeoID));
    // Walking backwards needs a list with parents before their children: a child adds its parent,
    // which is reached later and adds its own in turn. Forwards, the chain would stop after one
    // step.
    for (const { id, parent } of areas.toReversed()) if (wanted.has(id)) wanted.add(parent);
    // Filtering `areas` and not the set keeps the order of that list.
    const found = areas.filter(({ id }) => wanted.has(id));
    return {
      success: true,
      data: found.map(({ id, parent, level, name }) => ({
        GeoID: id,
        GeoParentID: parent,
        GeoLevelNo: level,
        GeoDescLan1: name[0],
        GeoDescLan2: name[1],
        GeoDescLan3: name[2],
        GeoDescLan4: null,
      })),
    };
  },

  AddSelectedOwnerStandbyCustomer: async ({ toownerid, customerid }, owner) => {
    // Looked up again here, so an id that is not among the customers of others is refused before
    // anything is stored.
    const isTheirs = customersOfOthers(Number(toownerid)).some(
      ({ CustomerID }) => String(CustomerID) === customerid,
    );
    if (!isTheirs) return { success: false, messageCode: 'CustomerNotFound' };
    const taken = { [TAKEN_OVER]: { f: ['CustomerID'], d: [[Number(customerid)]] } };
    await (await records).take(owner.id, crypto.randomUUID(), taken);
    changed();
    return received();
  },
}));
