/** Types shared by the web and the native Firebase clients. */

export type EmulatorPorts = {auth: number; database: number; functions: number; storage: number}

export type PhoneVerificationChange = {
  error: Error | null
  /** "verified" if Android has verified the number automatically. */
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
  /** Cancels the upload, which then rejects. */
  signal?: AbortSignal
}

export type UploadedFile = {bucket: string; fullPath: string; name: string}
