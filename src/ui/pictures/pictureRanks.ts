/** How good a picture can be: what the company lets its people choose from. */
import { sql } from '../../data/sql.ts';
import type { PictureRank } from '../../data/tables/locations.ts';

export const PICTURE_RANKS = sql<PictureRank>`SELECT * FROM bfrdPictureRank`;
