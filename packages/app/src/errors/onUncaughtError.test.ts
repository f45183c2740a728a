import {onUncaughtError} from './onUncaughtError'

const script = 'https://zorvi.example/index.js'

const findHandled = (events: Partial<ErrorEvent>[]) => {
  const page = new EventTarget()
  Object.assign(globalThis, {addEventListener: page.addEventListener.bind(page)})
  const handle = jest.fn()
  onUncaughtError(handle)
  for (const event of events) page.dispatchEvent(Object.assign(new Event('error'), event))
  return handle.mock.calls.flat()
}

it('ignores errors in the scripts of browser extensions', () => {
  const filenames = ['chrome-extension://id/script.js', script]
  expect(findHandled(filenames.map(filename => ({error: filename, filename})))).toEqual([script])
})

it('ignores a page that the host sends instead of a script of an earlier version', () => {
  const page = {error: new SyntaxError("Unexpected token '<'"), filename: script, lineno: 1}
  const invalidJson = {error: new SyntaxError('Invalid JSON'), filename: script, lineno: 20}
  expect(findHandled([page, invalidJson])).toEqual([invalidJson.error])
})
