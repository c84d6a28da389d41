/** New customers, corrected records and positions, as salesmen make them on the road. */
import { customerMaster } from './customerMaster.ts';
import { dateTime, decimal, inLanguages, int, type Row, table, text } from './table.ts';

/** Records that the company has prepared, with their numbers, for customers whom a salesman adds. */
export const bfrdCustomerNew = table('bfrdCustomerNew', {
  ...customerMaster,
  CustomerNumber: text,
  CustomerNumberInt: int,
});
export type PreparedCustomer = Row<typeof bfrdCustomerNew>;

/** A new or corrected record: one for each customer, the newest. */
export const bfruCustomerNew = table(
  'bfruCustomerNew',
  {
    ...customerMaster,
    /** The route of the journey on which it was made, or the one that a new customer was put on. */
    RouteID: int,
    CustomerUsageDate: dateTime,
    /** The number that a customer who was added here has been given. */
    _CustomerNumber: text.null,
    /** For one who was put on a route: the day of his first visit there, as the number yyyyMMdd. */
    _RouteDate: int.null,
  },
  ['CustomerID'],
);
export type ChangedCustomer = Row<typeof bfruCustomerNew>;

/** Where a customer was found to be. */
export const bfruCustomerlocation = table(
  'bfruCustomerlocation',
  {
    CustomerID: int,
    Latitude: decimal,
    Longitude: decimal,
    Speed: decimal,
    Heading: decimal,
    PositionDilutionOfPrecision: decimal,
    HorizontalDilutionOfPrecision: decimal,
    VerticalDilutionOfPrecision: decimal,
    SatellitesInSolution: int,
    SatellitesInView: int,
    LocationStatus: text,
    LocationDate: dateTime,
  },
  ['CustomerID', 'LocationDate'],
);
export type CustomerLocation = Row<typeof bfruCustomerlocation>;

// What there is to choose from in the form of a customer --------------------------------------------------------------

/** Kinds 1 to 5, for `Category1ID` to `Category5ID`; 0 for `HCategoryID`. */
export const bfrdCustomerCategory = table('bfrdCustomerCategory', {
  CustomerCategoryID: int,
  CustomerCategoryTypeID: int,
  CustomerCategoryNumber: text.null,
  ...inLanguages('CustomerCategoryDesc'),
});
export type CustomerCategory = Row<typeof bfrdCustomerCategory>;

export const bfrdCountry = table('bfrdCountry', {
  CountryID: int,
  ...inLanguages('Country'),
  CountryIsoCode: text.null,
});
export type Country = Row<typeof bfrdCountry>;

/** The papers with which a customer proves who he is: a commercial register, an identity card … */
export const bfrdIdentificationSchema = table('bfrdIdentificationSchema', {
  IdentificationSchemaID: int,
  IdentificationSchemaCode: text,
  /** 1: it proves a person or a trade. */
  IdentificationSchemaTypeID: int.null,
  ...inLanguages('IdentificationSchema'),
});
export type IdentificationSchema = Row<typeof bfrdIdentificationSchema>;
