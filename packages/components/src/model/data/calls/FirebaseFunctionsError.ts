import {isOutdated, isRecord} from './refusals'

type ErrorSource = {code?: string; details?: unknown; message?: string | null}

/** A failed call of a back-end function. */
export class FirebaseFunctionsError extends Error {
  readonly code: string
  readonly details: Record<string, unknown>
  readonly source: unknown
  /** The user has already seen the error. */
  handled = false

  constructor(source?: ErrorSource | null) {
    super(source?.message ?? 'Empty error')
    this.name = 'FirebaseFunctionsError'
    const code = source?.code ?? 'unknown'
    this.details = isRecord(source?.details) ? source.details : {}
    this.code = isOutdated(source) ? 'upgrade-required' : code
    this.source = source
  }
}

/** Whether the user has already seen the error, so that the caller doesn't show it again. */
export const FirebaseFunctionsErrorWasHandled = (error: unknown) =>
  error instanceof FirebaseFunctionsError && error.handled
