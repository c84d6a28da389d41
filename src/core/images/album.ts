/** The album of a matter, in which pictures are taken and dropped. */
import type { App } from '../../app.ts';
import { TO_DELETE, TO_UPLOAD } from './Images.ts';

export interface Picture {
  /** Its file is `images/<PictureID>`. */
  PictureID: string;
  PictureTakeTime: string;
  PictureNotes: string | null;
  PictureRankID: number | null;
  IsSelected: 0 | 1;
  _IsAttachment: 0 | 1;
  /** The user's name of a file that is no picture, such as a delivery note. */
  fileName?: string;
}

/** What stands before the pictures in the list of an album. */
export interface PictureGroup {
  PictureGroupIndex: number;
  BeforePicList: readonly Picture[];
  AfterPicList: readonly Picture[];
}

/** What an album answers. */
export type Gallery = readonly [PictureGroup, ...Picture[]];

/** The kinds under which the company gets the pictures. An album of the kind `single` holds one picture. */
export const PictureKind = {
  message: 1,
  location: 1,
  shopCheck: 2,
  supervisor: 3,
  single: 4,
  survey: 6,
  document: 7,
  display: 9,
  exceptionSurvey: 14,
} as const;
/** Why a picture was taken in a shop. */
export const PictureAction = {
  other: 0,
  beforeFilling: 1,
  afterFilling: 2,
  beforeRotation: 3,
  emptied: 4,
  afterRotation: 5,
  emergency: 6,
  exit: 7,
  side: 8,
  exception: 10,
} as const;

export interface Album {
  kind: (typeof PictureKind)[keyof typeof PictureKind];
  /** The pictures as the album has answered them before. */
  pictures: Gallery | [];
  CustomerID?: number | undefined;
  /** 1 for files of any kind, such as a scanned delivery note. */
  _IsAttachment?: 0 | 1 | undefined;
  /** 1: they are only looked at. */
  canEdit?: 0 | 1;
  /** Told with each change: the camera may end the app before there is an answer. */
  onChange?: (pictures: Gallery) => unknown;
}

/** The pictures as the user leaves them; nothing when he could not get there. */
export const showAlbum = (
  { core }: App,
  { kind, pictures, CustomerID, _IsAttachment, canEdit = 0, onChange }: Album,
): Promise<Gallery | undefined> =>
  core.addPanelModal('merch-generalgallery', {
    imageType: kind,
    canEdit,
    data: { CustomerID, ImagePicture: pictures, _IsAttachment, onChange },
  });

/** The first entry stands for their group. */
export const countPictures = (pictures: Gallery | []): number => Math.max(0, pictures.length - 1);

/** The user has left what the pictures belong to: those that were there stay, and those taken since go. */
export function leavePictures({ core: { images } }: App, before: Gallery | [], now: Gallery | []): void {
  const [, ...old] = before;
  const [, ...current] = now;
  const isIn = (pictures: readonly Picture[], id: string) =>
    pictures.some(({ PictureID }) => PictureID === id);
  for (const { PictureID } of old) if (!isIn(current, PictureID)) images.setImageStatus(PictureID, TO_UPLOAD);
  for (const { PictureID } of current) if (!isIn(old, PictureID)) images.setImageStatus(PictureID, TO_DELETE);
}
