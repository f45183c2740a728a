import {getErrorCode} from '../getErrorCode'
import {createSessionCheck} from './Listeners'

/** The first wait; each further one is twice as long. */
const firstDelay = 500
const retries = 6

const isRefusal = (error: unknown) => getErrorCode(error) === 'database/permission-denied'

/**
 * For a listener that the database may refuse for a while, such as just after joining a group.
 * `start` attaches it and asks `shouldRetry` about an error once it has removed its entry.
 */
export const RetriableFirebaseListener = (
  start: (shouldRetry: (error: unknown) => boolean) => void,
) => {
  const isSameSession = createSessionCheck()

  const attempt = (number: number) => {
    let isRetryPlanned = false
    start(error => {
      if (!isRefusal(error) || number >= retries) return false
      // One refusal is reported for each event of the listener.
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
