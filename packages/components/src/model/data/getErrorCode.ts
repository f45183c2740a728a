/** What the back end's clients call a failure, as in "auth/wrong-password"; '' for any other. */
export const getErrorCode = (error: unknown): string =>
  error instanceof Error && 'code' in error ? String(error.code) : ''
