import {render} from '@testing-library/react-native'
import {useEffect} from 'react'
import {LoggingContext} from './LoggingContext'
import {LoggingService} from './LoggingService'
import {PerformanceProfilerWrapper} from './PerformanceProfilerWrapper'
import {useListPerformance} from './useListPerformance'

function List({draws, hasItems}: {draws: boolean; hasItems: boolean}) {
  const {onLoad} = useListPerformance('Members', hasItems)
  useEffect(() => {
    if (draws) onLoad({elapsedTimeInMs: 12})
  })
  return null
}

it.each([
  [
    'every report',
    true,
    true,
    1,
    [['Performance_ReportPrepared', {elapsedTimeInMs: 12, listName: 'Members'}]],
    [],
  ],
  ['no report', true, true, 0, [], []],
  ['nothing of an empty list', false, false, 1, [], []],
  [
    'a list that never drew',
    false,
    true,
    1,
    [],
    ['Performance profiler error: Members was left before it drew'],
  ],
])('logs %s', async (_, draws, hasItems, rate, events, warnings) => {
  const service = new LoggingService()
  const logEvent = jest.spyOn(service, 'logEvent')
  const logWarning = jest.spyOn(service, 'logWarning')
  const {unmount} = await render(
    <LoggingContext.Provider value={service}>
      <PerformanceProfilerWrapper errorSampleRate={rate} sampleRate={rate}>
        <List draws={draws} hasItems={hasItems} />
      </PerformanceProfilerWrapper>
    </LoggingContext.Provider>,
  )
  await unmount()
  expect(logEvent.mock.calls).toEqual(events)
  expect(logWarning.mock.calls.map(([, message]) => message)).toEqual(warnings)
})
