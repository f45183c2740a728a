/** The ids of the photos and videos that are uploading. In browsers, closing the page would lose them. */
export const runningUploads = new Set<string>()
