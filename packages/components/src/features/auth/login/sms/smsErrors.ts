export class NoAccountError extends Error {
  readonly code = 'auth/user-not-found'

  constructor() {
    super('No account exists with the given phone number')
  }
}

export class PreflightFailedError extends Error {
  readonly code = 'auth/zorvi-preflight-failed'

  constructor() {
    super('Preflight authorization failed')
  }
}
