/** What the clients of the browser and of phones take and answer alike. */

export type EmulatorPorts = {auth: number; database: number; functions: number; storage: number}

export type PhoneVerificationChange = {
  error: Error | null
  /** "verified" when the device has read the code by itself. */
  state: string
  verificationId: string | null
}

export type UploadOptions = {
  metadata?: {
    cacheControl?: string
    contentType?: string
    customMetadata?: Record<string, string>
  }
  onProgress?: (bytesTransferred: number, totalBytes: number) => void
  /** Ends the upload, which then fails. */
  signal?: AbortSignal
}

export type UploadedFile = {bucket: string; fullPath: string; name: string}
