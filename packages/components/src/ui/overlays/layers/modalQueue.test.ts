import {createQueuedModal, overlayTimeout, type QueuedModal} from './modalQueue'

beforeEach(() => jest.useFakeTimers())
afterEach(() => {
  jest.runOnlyPendingTimers()
  jest.useRealTimers()
})

const create = (outer?: QueuedModal) => createQueuedModal(() => undefined, outer)
const open = (outer?: QueuedModal) => {
  const opened = create(outer)
  opened.want(true)
  opened.noteShown()
  return opened
}

it('opens when the previous modal has closed, or has been unmounted', () => {
  const [first, second, third] = [open(), create(), create()]
  second.want(true)
  third.want(true)
  first.want(false)
  expect([first.phase, second.phase]).toEqual(['closing', 'hidden'])
  first.noteGone()
  expect([second.phase, third.phase]).toEqual(['opening', 'hidden'])
  second.noteShown()
  second.leave()
  expect(third.phase).toBe('hidden')
  jest.advanceTimersByTime(overlayTimeout)
  expect(third.phase).toBe('opening')
  third.leave()
})

it('closes only after it has opened, and after the modals inside it', () => {
  const outer = create()
  const inner = create(outer)
  outer.want(true)
  inner.want(true)
  outer.want(false)
  expect([outer.phase, inner.phase]).toEqual(['opening', 'hidden'])
  outer.want(true)
  outer.noteShown()
  inner.noteShown()
  outer.want(false)
  expect([outer.phase, inner.phase]).toEqual(['open', 'closing'])
  inner.noteGone()
  expect([outer.phase, inner.phase]).toEqual(['closing', 'hidden'])
  outer.noteGone()
  expect(outer.phase).toBe('hidden')
  outer.leave()
  inner.leave()
})

it('lets the next modal open right after a swipe, and reopens if it is still visible', () => {
  const [pulled, next] = [open(), create()]
  next.want(true)
  pulled.noteSwiped()
  pulled.want(false)
  expect([pulled.phase, next.phase]).toEqual(['hidden', 'opening'])
  next.noteShown()
  next.noteSwiped()
  jest.advanceTimersByTime(overlayTimeout)
  expect(next.phase).toBe('opening')
  next.leave()
})

it("doesn't wait for a modal on a covered screen, for which iOS sends no events", () => {
  const [covered, next] = [create(), create()]
  covered.want(true)
  next.want(true)
  expect(next.phase).toBe('hidden')
  jest.advanceTimersByTime(overlayTimeout)
  expect(next.phase).toBe('opening')
  next.leave()
  covered.leave()
})
