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

it('skips steps that do not apply and completes behind the last one', async () => {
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

it('tells each test what the flow knows, with the news of the last step on top', async () => {
  const test = jest.fn(async () => true)
  const {next} = openFlow({payment: test})
  await next({isPaid: true})
  expect(test).toHaveBeenCalledWith({isPaid: true, name: 'Mia'})
})

it('asks later steps again after a step back, and drops the one left behind', async () => {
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

describe('while a slow test runs', () => {
  const openSlowFlow = async () => {
    let answer = (_applies: boolean) => {}
    const slowTest = () => new Promise<boolean>(resolve => (answer = resolve))
    const opened = openFlow({name: true, email: true, payment: slowTest, photo: true})
    await opened.next()
    await opened.next()
    return {...opened, answer: () => answer(true)}
  }

  it('a second next is ignored', async () => {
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
  ] as const)('%s calls the advance off', async (_, action, expected) => {
    const {answer, flow, screen} = await openSlowFlow()
    const advance = flow.next()
    flow[action](false)
    answer()
    expect(await advance).toBe(false)
    jest.advanceTimersByTime(100)
    expect(screen()).toBe(expected)
  })
})

it('stays where it is when a test fails, and can be asked again', async () => {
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
  ['forgets its place', true, undefined],
  ['keeps its place', false, 'name'],
])('closed by a step back from the first step, it %s as told', async (_, resetFlow, place) => {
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

it('lets a step move the flow from its own place only', async () => {
  const {flow, next, screen} = openFlow({photo: true, name: true, link: true})
  await next()
  await next()
  // The photo's second press had waited for the upload.
  await flow.next(undefined, 'photo')
  jest.advanceTimersByTime(100)
  expect(screen()).toBe('name')
  await flow.next(undefined, 'name')
  jest.advanceTimersByTime(100)
  expect(screen()).toBe('link')
})
