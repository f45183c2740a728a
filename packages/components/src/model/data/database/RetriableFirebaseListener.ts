import {getErrorCode} from '../getErrorCode'
import {createSessionCheck} from './Listeners'

/** In milliseconds; doubles with each retry. */
const firstDelay = 500
const retries = 6

const isRefusal = (error: unknown) => getErrorCode(error) === 'database/permission-denied'

/**
 * Retries a listener while the database denies access, for example just after the user has joined a group.
 * `start` attaches the listener. On an error, it removes the listener's entry and then calls `shouldRetry`.
 */
export const RetriableFirebaseListener = (
  start: (shouldRetry: (error: unknown) => boolean) => void,
) => {
  const isSameSession = createSessionCheck()

  const attempt = (number: number) => {
    let isRetryPlanned = false
    start(error => {
      if (!isRefusal(error) || number >= retries) return false
      // The listener reports the same error for each of its event types.
      if (!isRetryPlanned) {
        isRetryPlanned = true
        setTimeout(
          () => {
            if (isSameSession()) attempt(number + 1)
          },
          firstDelay * 2 ** number,
        )
      }
      return true
    })
  }

  attempt(0)
}
