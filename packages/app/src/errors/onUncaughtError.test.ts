import {onUncaughtError} from './onUncaughtError'

it('ignores errors in the scripts of browser extensions', () => {
  const page = new EventTarget()
  Object.assign(globalThis, {addEventListener: page.addEventListener.bind(page)})
  const handle = jest.fn()
  onUncaughtError(handle)
  for (const filename of ['chrome-extension://id/script.js', 'https://zorvi.example/index.js']) {
    page.dispatchEvent(Object.assign(new Event('error'), {error: filename, filename}))
  }
  expect(handle.mock.calls).toEqual([['https://zorvi.example/index.js']])
})
