const httpStatuses = {
  'already-exists': 409,
  'deadline-exceeded': 504,
  'failed-precondition': 400,
  internal: 500,
  'invalid-argument': 400,
  'not-found': 404,
  'permission-denied': 403,
  'resource-exhausted': 429,
  unauthenticated: 401,
  unavailable: 503,
}

type FunctionErrorCode = keyof typeof httpStatuses

export const isFunctionErrorCode = (code: string): code is FunctionErrorCode =>
  Object.hasOwn(httpStatuses, code)

/** An error that a callable returns to the app with a Firebase error code. */
export class FunctionError extends Error {
  readonly code: FunctionErrorCode
  readonly details: unknown

  constructor(code: FunctionErrorCode, message: string, details?: unknown) {
    super(message)
    this.code = code
    this.details = details
  }

  get httpStatus() {
    return httpStatuses[this.code]
  }

  toJSON() {
    return {
      details: this.details,
      message: this.message,
      status: this.code.replaceAll('-', '_').toUpperCase(),
    }
  }
}

export const permissionDenied = (reason: string) => new FunctionError('permission-denied', reason)
/** The current data doesn't allow the request. */
export const failedPrecondition = (reason: string) =>
  new FunctionError('failed-precondition', reason)
export const invalidArgument = (reason: string) => new FunctionError('invalid-argument', reason)
