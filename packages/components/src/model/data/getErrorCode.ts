/** The code of a Firebase error, such as "auth/wrong-password"; '' for other errors. */
export const getErrorCode = (error: unknown): string =>
  error instanceof Error && 'code' in error ? String(error.code) : ''
