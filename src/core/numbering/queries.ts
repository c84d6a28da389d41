import { sql } from '../../data/sql.ts';
import type { OwnerLOBVou, OwnerVou } from '../../data/tables/vouchers.ts';

export const OWNER_VOU = sql<OwnerVou, [code: string]>`SELECT * FROM bfrdOwnerVou WHERE VouTypeCode = ?`;
export const OWNER_LOB_VOU = sql<OwnerLOBVou, [code: string, lineOfBusiness: number]>`
  SELECT * FROM bfrdOwnerLOBVou WHERE VouTypeCode = ? AND LOBID = ?`;

// A serial is only ever raised: two numbers of one transaction may be taken in any order.
export const RAISE_OWNER_VOU = sql<never, [next: number, code: string]>`
  UPDATE bfrdOwnerVou SET CurrentSerial = MAX(CurrentSerial, ?) WHERE VouTypeCode = ?`;
export const RAISE_OWNER_LOB_VOU = sql<never, [next: number, code: string, lineOfBusiness: number]>`
  UPDATE bfrdOwnerLOBVou SET CurrentSerial = MAX(CurrentSerial, ?) WHERE VouTypeCode = ? AND LOBID = ?`;

// Nobody has raised it since.
export const LOWER_OWNER_VOU = sql<never, [serial: number, code: string]>`
  UPDATE bfrdOwnerVou SET CurrentSerial = ?1 WHERE VouTypeCode = ?2 AND CurrentSerial = ?1 + 1`;
export const LOWER_OWNER_LOB_VOU = sql<never, [serial: number, code: string, lineOfBusiness: number]>`
  UPDATE bfrdOwnerLOBVou SET CurrentSerial = ?1 WHERE VouTypeCode = ?2 AND LOBID = ?3 AND CurrentSerial = ?1 + 1`;
