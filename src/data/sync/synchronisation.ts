/** How the company's data come and the device's work goes: loaded with the first synchronisation, for which no start has to wait. */
export { download, finishDownload, firstDownload, insertTables, resumeDownload } from './download.ts';
export { downloadMedia } from './downloadMedia.ts';
export { eFoilRequest, getRoutine, uploadResource, uploadUpdate } from './loyaltyService.ts';
export { startPartialDownload } from './partialDownload.ts';
export { runScope } from './runScope.ts';
export { refusedDocuments, releaseRefused } from './upload/refusedDocuments.ts';
export {
  checkUploadRecord,
  getUploadData,
  insertUploadRecords,
  settleSentBatches,
} from './upload/uploadBatches.ts';
export { backup } from './upload/uploadPackages.ts';
export { syncUploadImage } from './uploadPictures.ts';
