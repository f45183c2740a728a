import {render} from '@testing-library/react-native'
import {useEffect} from 'react'
import {LoggingContext} from './LoggingContext'
import {LoggingService} from './LoggingService'
import {PerformanceProfilerWrapper} from './PerformanceProfilerWrapper'
import {useListPerformance} from './useListPerformance'

function List({draws}: {draws: boolean}) {
  const {onLoad} = useListPerformance('Members')
  useEffect(() => {
    if (draws) onLoad({elapsedTimeInMs: 12})
  })
  return null
}

it.each([
  [
    'every report',
    true,
    1,
    [['Performance_ReportPrepared', {elapsedTimeInMs: 12, listName: 'Members'}]],
    [],
  ],
  ['no report', true, 0, [], []],
  [
    'a list that never drew',
    false,
    1,
    [],
    ['Performance profiler error: Members was left before it drew'],
  ],
])('logs %s', async (_, draws, rate, events, warnings) => {
  const service = new LoggingService()
  const logEvent = jest.spyOn(service, 'logEvent')
  const logWarning = jest.spyOn(service, 'logWarning')
  const {unmount} = await render(
    <LoggingContext.Provider value={service}>
      <PerformanceProfilerWrapper errorSampleRate={rate} sampleRate={rate}>
        <List draws={draws} />
      </PerformanceProfilerWrapper>
    </LoggingContext.Provider>,
  )
  await unmount()
  expect(logEvent.mock.calls).toEqual(events)
  expect(logWarning.mock.calls.map(([, message]) => message)).toEqual(warnings)
})
