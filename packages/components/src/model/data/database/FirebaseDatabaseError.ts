/** A refused or failed database operation; `code` is a text such as "database/permission-denied". */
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

/** Each client spells its codes in its own way, and single reads carry none in the browser. */
const databaseErrorCode = (code: string, message: string) => {
  if (code.startsWith('database/')) return code
  if (code) return `database/${code.toLowerCase().replaceAll('_', '-')}`
  return /permission.denied/i.test(message) ? 'database/permission-denied' : 'database/unknown'
}
