/*
 * Renders a small list component inside the wrapper and checks what reaches the logging service,
 * both for render times and for errors.
 */
import {render} from '@testing-library/react-native'
import {useEffect} from 'react'
import {LoggingContext} from './LoggingContext'
import {LoggingService} from './LoggingService'
import {PerformanceProfilerWrapper} from './PerformanceProfilerWrapper'
import {useListPerformance} from './useListPerformance'

function List({hasRendered, hasItems}: {hasRendered: boolean; hasItems: boolean}) {
  const {onLoad} = useListPerformance('Members', hasItems)
  useEffect(() => {
    // Without this call the list counts as never rendered.
    if (hasRendered) onLoad({elapsedTimeInMs: 12})
  })
  return null
}

// The columns are the title, hasRendered, hasItems, the rate, the events and the warnings. Rates
// of 1 and 0 make the random sample predictable: Math.random() is always below 1 and never below
// 0.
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
  ['nothing for an empty list', false, false, 1, [], []],
  [
    'a warning for a list that never rendered',
    false,
    true,
    1,
    [],
    ['Performance profiler error: Members was closed before it rendered'],
  ],
])('logs %s', async (_, hasRendered, hasItems, rate, events, warnings) => {
  const service = new LoggingService()
  const logEvent = jest.spyOn(service, 'logEvent')
  const logWarning = jest.spyOn(service, 'logWarning')
  const {unmount} = await render(
    <LoggingContext.Provider value={service}>
      <PerformanceProfilerWrapper errorSampleRate={rate} sampleRate={rate}>
        <List hasRendered={hasRendered} hasItems={hasItems} />
      </PerformanceProfilerWrapper>
    </LoggingContext.Provider>,
  )
  // Whether a list closed before it rendered is known only once it unmounts, so the checks come
  // afterwards.
  await unmount()
  expect(logEvent.mock.calls).toEqual(events)
  expect(logWarning.mock.calls.map(([, message]) => message)).toEqual(warnings)
})
