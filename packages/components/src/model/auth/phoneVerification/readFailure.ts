/** What an unknown failure tells about itself. */
export const readFailure = (error: unknown) => ({
  errorCode:
    error instanceof Error && 'code' in error && typeof error.code === 'string'
      ? error.code
      : undefined,
  message: error instanceof Error ? error.message : String(error),
})
