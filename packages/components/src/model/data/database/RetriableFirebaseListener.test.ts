import {FirebaseDatabaseError} from './FirebaseDatabaseError'
import {RetriableFirebaseListener} from './RetriableFirebaseListener'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it.each([
  ['stops after six retries if access stays denied', 'PERMISSION_DENIED', 7],
  ['doesn’t retry after another error', 'DISCONNECTED', 1],
])('%s', (_, code, expected) => {
  const error = new FirebaseDatabaseError(Object.assign(new Error('No'), {code}))
  const answers: boolean[] = []
  RetriableFirebaseListener(shouldRetry => answers.push(shouldRetry(error)))
  jest.runAllTimers()
  expect(answers).toHaveLength(expected)
  expect(answers.at(-1)).toBe(false)
})
