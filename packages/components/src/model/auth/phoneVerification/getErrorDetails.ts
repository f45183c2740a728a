/** The code and message of an unknown error, for logging. */
export const getErrorDetails = (error: unknown) => ({
  errorCode:
    error instanceof Error && 'code' in error && typeof error.code === 'string'
      ? error.code
      : undefined,
  message: error instanceof Error ? error.message : String(error),
})
