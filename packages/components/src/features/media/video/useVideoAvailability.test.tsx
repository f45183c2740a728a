import {act, renderHook} from '@testing-library/react-native'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {LoggingService} from '@/model/analytics/LoggingService'
import {useVideoAvailability} from './useVideoAvailability'

const video = 'https://videos.example/a.mp4'
const events: unknown[] = []
const logger = new LoggingService()
logger.logEvent = (name, properties) => {
  events.push([name.replace('Video_', ''), properties?.available])
}

const renderAvailability = async (uri: string, ...answers: number[]) => {
  events.length = 0
  const request = jest.spyOn(globalThis, 'fetch')
  request.mockImplementation(async () => {
    const status = answers.shift() ?? 500
    if (!status) throw new TypeError('No connection')
    return new Response(null, {status})
  })
  const hook = await renderHook(() => useVideoAvailability(uri), {
    wrapper: ({children}) => <LoggingContext value={logger}>{children}</LoggingContext>,
  })
  return {...hook, request}
}
const seconds = (count: number) => act(() => jest.advanceTimersByTimeAsync(count * 1000))

beforeEach(() => jest.useFakeTimers())
afterEach(() => {
  jest.useRealTimers()
  jest.restoreAllMocks()
})

it('polls once a second until the video is available', async () => {
  const {request, result, unmount} = await renderAvailability(video, 404, 0, 404, 200)
  await seconds(2.5)
  expect(result.current.isStreamable).toBe(false)
  await seconds(5)
  expect(result.current).toEqual({httpStatus: 200, isStreamable: true})
  expect(request).toHaveBeenCalledTimes(4)
  await unmount()
  expect(events).toEqual([
    ['InitialAvailabilityCheckResult', false],
    ['BecameAvailableWhileViewing', undefined],
  ])
})

it('logs when the user leaves before the video is available', async () => {
  const {request, unmount} = await renderAvailability(video, 403)
  await seconds(0.5)
  await unmount()
  await seconds(5)
  expect(request).toHaveBeenCalledTimes(1)
  expect(events.at(-1)).toEqual(['AbandonedBeforeBecomingAvailable', undefined])
})

it.each(['blob:a', 'file:///a.mp4', 'https://firebasestorage.googleapis.com/a.mp4'])(
  '%s is available without a request',
  async uri => {
    const {request, result} = await renderAvailability(uri)
    expect(result.current.isStreamable).toBe(true)
    expect(request).not.toHaveBeenCalled()
    expect(events).toEqual([['InitialAvailabilityCheckResult', true]])
  },
)
