import {handleAppTouched, withSystemWindow} from '@/model/device/systemWindows'
import {createQueuedModal, overlayTimeout, type QueuedModal} from './modalQueue'

beforeEach(() => jest.useFakeTimers())
afterEach(() => {
  jest.runOnlyPendingTimers()
  jest.useRealTimers()
})

const create = (parent?: QueuedModal) => createQueuedModal(() => undefined, parent)
const open = (parent?: QueuedModal) => {
  const opened = create(parent)
  opened.setVisible(true)
  opened.handleShown()
  return opened
}

it('opens when the previous modal has closed, or has been unmounted', () => {
  const [first, second, third] = [open(), create(), create()]
  second.setVisible(true)
  third.setVisible(true)
  first.setVisible(false)
  expect([first.phase, second.phase]).toEqual(['closing', 'hidden'])
  first.handleDismissed()
  expect([second.phase, third.phase]).toEqual(['opening', 'hidden'])
  second.handleShown()
  second.unmount()
  expect(third.phase).toBe('hidden')
  jest.advanceTimersByTime(overlayTimeout)
  expect(third.phase).toBe('opening')
  third.unmount()
})

it('closes only after it has opened, and after the modals inside it', () => {
  const parent = create()
  const inner = create(parent)
  parent.setVisible(true)
  inner.setVisible(true)
  parent.setVisible(false)
  expect([parent.phase, inner.phase]).toEqual(['opening', 'hidden'])
  parent.setVisible(true)
  parent.handleShown()
  inner.handleShown()
  parent.setVisible(false)
  expect([parent.phase, inner.phase]).toEqual(['open', 'closing'])
  inner.handleDismissed()
  expect([parent.phase, inner.phase]).toEqual(['closing', 'hidden'])
  parent.handleDismissed()
  expect(parent.phase).toBe('hidden')
  parent.unmount()
  inner.unmount()
})

it('lets the next modal open right after a swipe, and reopens if it is still visible', () => {
  const [pulled, next] = [open(), create()]
  next.setVisible(true)
  pulled.handleSwiped()
  pulled.setVisible(false)
  expect([pulled.phase, next.phase]).toEqual(['hidden', 'opening'])
  next.handleShown()
  next.handleSwiped()
  jest.advanceTimersByTime(overlayTimeout)
  expect(next.phase).toBe('opening')
  next.unmount()
})

it("doesn't wait for a modal on a covered screen, for which iOS sends no events", () => {
  const [covered, next] = [create(), create()]
  covered.setVisible(true)
  next.setVisible(true)
  expect(next.phase).toBe('hidden')
  jest.advanceTimersByTime(overlayTimeout)
  expect(next.phase).toBe('opening')
  next.unmount()
  covered.unmount()
})

it('neither opens nor closes modals below a system window, until it has closed or the user touches the app', async () => {
  const [first, second] = [open(), create()]
  let leave = (): void => undefined
  const visit = withSystemWindow(() => new Promise<void>(resolve => (leave = resolve)), 1000)
  first.setVisible(false)
  expect(first.phase).toBe('open')
  leave()
  await visit
  expect(first.phase).toBe('open')
  jest.advanceTimersByTime(1000)
  expect(first.phase).toBe('closing')
  first.handleDismissed()

  void withSystemWindow(() => new Promise(() => undefined))
  second.setVisible(true)
  expect(second.phase).toBe('hidden')
  handleAppTouched()
  expect(second.phase).toBe('opening')
  second.unmount()
})
