const extensions: Readonly<Record<string, string>> = {
  'image/gif': '.gif',
  'image/heic': '.heic',
  'image/jpeg': '.jpg',
  'image/jpg': '.jpg',
  'image/png': '.png',
  'video/mp4': '.mp4',
  'video/quicktime': '.mov',
  'video/x-ms-wmv': '.wmv',
  'video/x-msvideo': '.avi',
}

const types: Readonly<Record<string, string>> = {
  avi: 'video/x-msvideo',
  gif: 'image/gif',
  heic: 'image/heic',
  jpeg: 'image/jpg',
  jpg: 'image/jpg',
  mov: 'video/quicktime',
  mp4: 'video/mp4',
  png: 'image/png',
  wmv: 'video/x-ms-wmv',
}

export const GetExtensionForMimeType = (contentType: string) => extensions[contentType] ?? ''

/** Uses the last extension of a file name or URL. */
export const MimeTypeForExtension = (name?: string | null) =>
  types[(name ?? '').split('.').at(-1)?.toLowerCase() ?? ''] ?? ''

export const GetMimeTypeFromDataUri = (text: string) => /data:([^;]*)/.exec(text)?.[1] ?? ''

export const MimeTypeForDataUrl = (text?: string | null) =>
  /^data:([^;]*);/.exec(text ?? '')?.[1] ?? ''

/** @public */
export const SupportedMediaMimeTypes = () => [
  'image/gif',
  'image/jpeg',
  'image/jpg',
  'image/png',
  'video/mp4',
  'video/quicktime',
  'video/x-ms-wmv',
  'video/x-msvideo',
]
