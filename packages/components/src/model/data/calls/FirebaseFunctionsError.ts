import {isOutdated} from './refusals'

type ErrorSource = {code?: string; details?: unknown; message?: string | null}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

/** A failed call of a back-end function, as the app's code sees it. */
export class FirebaseFunctionsError extends Error {
  readonly code: string
  readonly details: Record<string, unknown>
  readonly source: unknown
  /** The user was already told. */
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

/** Whether the user was already told, so that the caller shows nothing of its own. */
export const FirebaseFunctionsErrorWasHandled = (error: unknown) =>
  error instanceof FirebaseFunctionsError && error.handled
