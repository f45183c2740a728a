import {getServerTimestamp} from './getServerTimestamp'

type Listen = (
  event: string,
  onData: (snapshot: {val: () => unknown}) => void,
  onError: () => void,
) => void

let mockOn: Listen
jest.mock('./FirebaseDatabase', () => ({
  FirebaseDatabase: () => ({
    ref: () => ({off: () => {}, on: (...args: Parameters<Listen>) => mockOn(...args)}),
  }),
}))

beforeEach(() => jest.useFakeTimers({now: 1_000_000}))
afterEach(() => jest.useRealTimers())

it.each<[string, Listen, number]>([
  ['corrected by the offset', (_, onData) => onData({val: () => 1234.5}), 1_001_235],
  ['alone when nothing is stored', (_, onData) => onData({val: () => null}), 1_000_000],
  ['alone when the offset is refused', (_, _onData, onError) => onError(), 1_000_000],
  ['alone after a while offline', () => {}, 1_002_000],
])("is the device's clock, %s", async (_, on, expected) => {
  mockOn = on
  const time = getServerTimestamp()
  await jest.advanceTimersByTimeAsync(expected === 1_002_000 ? 2000 : 0)
  expect(await time).toBe(expected)
})
