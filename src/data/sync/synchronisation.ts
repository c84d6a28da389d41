/** How the company's data come and the device's work goes: loaded with the first synchronisation, for which no start has to wait. */
export { download, firstDownload, insertTables, resumeDownload } from './download.ts';
export { finishDownload } from './finishDownload.ts';
export { getRoutine } from './loyaltyService.ts';
export { downloadMedia } from './media.ts';
export { startPartialDownload } from './partialDownload.ts';
export { syncUploadImage } from './pictures.ts';
export { runScope } from './run.ts';
export { getUploadData } from './upload/batches.ts';
export { backup } from './upload/packages.ts';
export { refusedDocuments, releaseRefused } from './upload/refused.ts';
export { checkUploadRecord, insertUploadRecords } from './upload/upload.ts';
