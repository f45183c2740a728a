import {getServerTimestamp} from './getServerTimestamp'

type AttachListener = (
  event: string,
  onData: (snapshot: {val: () => unknown}) => void,
  onError: () => void,
) => void

let mockOn: AttachListener
jest.mock('./FirebaseDatabase', () => ({
  FirebaseDatabase: () => ({
    ref: () => ({off: () => {}, on: (...args: Parameters<AttachListener>) => mockOn(...args)}),
  }),
}))

beforeEach(() => jest.useFakeTimers({now: 1_000_000}))
afterEach(() => jest.useRealTimers())

it.each<[string, AttachListener, number]>([
  ['corrected by the offset', (_, onData) => onData({val: () => 1234.5}), 1_001_235],
  ['unchanged without an offset', (_, onData) => onData({val: () => null}), 1_000_000],
  ['unchanged if reading the offset fails', (_, _onData, onError) => onError(), 1_000_000],
  ['unchanged if the offset doesn’t arrive in time', () => {}, 1_002_000],
])("is the device's clock, %s", async (_, on, expected) => {
  mockOn = on
  const time = getServerTimestamp()
  await jest.advanceTimersByTimeAsync(expected === 1_002_000 ? 2000 : 0)
  expect(await time).toBe(expected)
})
