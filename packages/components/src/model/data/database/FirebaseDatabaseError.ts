/** A failed database operation, with a code such as "database/permission-denied". */
export class FirebaseDatabaseError extends Error {
  readonly code: string

  constructor(cause: unknown) {
    const {code, message} = cause instanceof Error ? readError(cause) : {code: '', message: ''}
    super(message || 'The database operation failed', {cause})
    this.name = 'FirebaseDatabaseError'
    this.code = databaseErrorCode(code, message)
  }
}

const readError = (error: Error) => ({
  code: 'code' in error ? String(error.code) : '',
  message: error.message,
})

/** The web and native SDKs format codes differently, and on the web, single reads have none. */
const databaseErrorCode = (code: string, message: string) => {
  if (code.startsWith('database/')) return code
  if (code) return `database/${code.toLowerCase().replaceAll('_', '-')}`
  return /permission.denied/i.test(message) ? 'database/permission-denied' : 'database/unknown'
}
