/** Enough for ten minutes of video, but not of the largest formats. The back end refuses larger files. */
export const maxUploadGigabytes = 1

export const maxUploadBytes = maxUploadGigabytes * 1024 ** 3
