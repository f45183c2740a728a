import {StepFlow} from './StepFlow'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

type Steps = Record<string, boolean | ((data: object) => Promise<boolean>)>

const openFlow = (steps: Steps, {resetFlow = true} = {}) => {
  const log: unknown[] = []
  const flow = new StepFlow({
    closeKeyboard: () => {},
    context: 'joinFlow',
    contextData: {isPaid: false, name: 'Mia'},
    logger: {
      logError: (_error, message, properties) => log.push([message, properties]),
      logEvent: (event, properties) => log.push([event, properties]),
    },
    onComplete: data => log.push(['complete', data]),
    onDismiss: completed => log.push(['dismiss', completed]),
    onError: error => log.push(['error', error]),
    resetFlow,
  })
  flow.register(
    Object.entries(steps).map(([screenName, applies]) => ({
      element: () => null,
      key: screenName,
      screenName,
      shouldShow: typeof applies === 'function' ? applies : async () => applies,
    })),
  )
  const screen = () => flow.getPosition().columns[flow.getPosition().activeColumn]?.screenName
  const next = async (data?: object) => {
    const isComplete = await flow.next(data)
    jest.advanceTimersByTime(100)
    return isComplete
  }
  return {flow, log, next, screen}
}

it("skips steps that don't apply and completes after the last one", async () => {
  const {flow, log, next, screen} = openFlow({name: true, payment: false, photo: true})
  expect(await next()).toBe(false)
  expect(screen()).toBe('name')
  await next()
  expect(screen()).toBe('photo')
  log.length = 0
  expect(await next({threadId: 't1'})).toBe(true)
  expect(log).toEqual([
    ['Flow_Complete', {context: 'joinFlow', screen: 'photo', totalColumns: 3}],
    ['complete', {threadId: 't1'}],
    ['dismiss', true],
  ])
  expect(flow.getPosition().totalColumns).toBe(-1)
})

it("passes the flow's data to `shouldShow`, overridden by the data of the last step", async () => {
  const test = jest.fn(async () => true)
  const {next} = openFlow({payment: test})
  await next({isPaid: true})
  expect(test).toHaveBeenCalledWith({isPaid: true, name: 'Mia'})
})

it('checks later steps again after going back, and drops the one that no longer applies', async () => {
  let needsPayment = true
  const {flow, next, screen} = openFlow({
    name: true,
    payment: async () => needsPayment,
    photo: true,
  })
  await next()
  await next()
  flow.back()
  expect(screen()).toBe('name')
  expect(flow.getPosition().columns).toHaveLength(2)
  needsPayment = false
  await next()
  expect(flow.getPosition().columns.map(({key}) => key)).toEqual(['name', 'photo'])
  expect(flow.getPosition().totalColumns).toBe(3)
})

describe('while `shouldShow` is pending', () => {
  const openSlowFlow = async () => {
    let answer = (_applies: boolean) => {}
    const slowTest = () => new Promise<boolean>(resolve => (answer = resolve))
    const opened = openFlow({name: true, email: true, payment: slowTest, photo: true})
    await opened.next()
    await opened.next()
    return {...opened, answer: () => answer(true)}
  }

  it('ignores a second call of next', async () => {
    const {answer, flow, screen} = await openSlowFlow()
    const advances = [flow.next(), flow.next()]
    answer()
    await Promise.all(advances)
    await flow.next()
    jest.advanceTimersByTime(100)
    expect(screen()).toBe('payment')
  })

  it.each([
    ['a step back', 'back', 'name'],
    ['closing the flow', 'dismiss', undefined],
  ] as const)('%s cancels the pending step', async (_, action, expected) => {
    const {answer, flow, screen} = await openSlowFlow()
    const advance = flow.next()
    flow[action](false)
    answer()
    expect(await advance).toBe(false)
    jest.advanceTimersByTime(100)
    expect(screen()).toBe(expected)
  })
})

it('stays on its step when `shouldShow` fails, and can be retried', async () => {
  const error = new Error('offline')
  let isOnline = false
  const payment = async () => {
    if (!isOnline) throw error
    return true
  }
  const {log, next, screen} = openFlow({name: true, payment})
  await next()
  log.length = 0
  expect(await next()).toBe(false)
  expect(screen()).toBe('name')
  expect(log).toEqual([
    ['zorvi onNext failed', {context: 'joinFlow', screen: 'name'}],
    ['error', error],
  ])
  isOnline = true
  await next()
  expect(screen()).toBe('payment')
})

it.each([
  ['resets its position', true, undefined],
  ['keeps its position', false, 'name'],
])('going back from the first step dismisses the flow, which %s', async (_, resetFlow, place) => {
  const {flow, log, next, screen} = openFlow({name: true}, {resetFlow})
  await next()
  log.length = 0
  flow.back()
  expect(log).toEqual([
    ['Flow_Back', {context: 'joinFlow', screen: 'name'}],
    ['Flow_Dismiss', {context: 'joinFlow', screen: 'name'}],
    ['dismiss', false],
  ])
  expect(screen()).toBe(place)
})

it('only lets the current step advance the flow', async () => {
  const {flow, next, screen} = openFlow({photo: true, name: true, link: true})
  await next()
  await next()
  // A second press on the photo step, delayed by the upload.
  await flow.next(undefined, 'photo')
  jest.advanceTimersByTime(100)
  expect(screen()).toBe('name')
  await flow.next(undefined, 'name')
  jest.advanceTimersByTime(100)
  expect(screen()).toBe('link')
})
