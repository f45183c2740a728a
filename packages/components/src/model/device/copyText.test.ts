import {setStringAsync} from 'expo-clipboard'
import {copySelection} from './copySelection'
import {copyAppLink, copyText} from './copyText'

jest.mock('./copySelection', () => ({copySelection: jest.fn(() => false)}))
jest.mock('expo-clipboard', () => ({setStringAsync: jest.fn(async () => true)}))

class Item {
  readonly content: Record<string, Promise<Blob>>
  constructor(content: Record<string, Promise<Blob>>) {
    this.content = content
  }
}
const clipboard = {write: jest.fn(), writeText: jest.fn()}
const useBrowser = (isBrowser: boolean) => {
  Object.defineProperty(globalThis, 'navigator', {
    configurable: true,
    value: isBrowser ? {clipboard} : {},
  })
  Object.assign(globalThis, {
    ClipboardItem: isBrowser ? Item : undefined,
    document: isBrowser ? {} : undefined,
  })
}
afterAll(() => useBrowser(false))
beforeEach(() => {
  jest.clearAllMocks()
  clipboard.write.mockImplementation(([{content}]: Item[]) => content?.['text/plain'])
  useBrowser(true)
})

it('passes a text that is still loading to the browser as a promise, without waiting', async () => {
  const {promise, resolve} = Promise.withResolvers<string>()
  const copying = copyText(promise)
  expect(clipboard.write).toHaveBeenCalledTimes(1)
  resolve('https://go.example')
  await copying
  expect(await clipboard.write.mock.results[0]?.value).toHaveProperty('size', 18)
})

it('rejects if the text fails to load or the browser refuses to copy', async () => {
  await expect(copyText(Promise.reject(new Error('offline')))).rejects.toThrow('offline')
  clipboard.writeText.mockRejectedValue(new Error('NotAllowed'))
  await expect(copyText('words')).rejects.toThrow('NotAllowed')
  expect(setStringAsync).not.toHaveBeenCalled()
})

it.each([
  ['a text', () => 'words'],
  ['a text that is still loading', async () => 'words'],
])('copies %s with execCommand if the browser refuses the Clipboard API', async (_, read) => {
  jest.mocked(copySelection).mockReturnValueOnce(true)
  clipboard.write.mockRejectedValue(new Error('NotAllowed'))
  clipboard.writeText.mockRejectedValue(new Error('NotAllowed'))
  await copyText(read())
  expect(copySelection).toHaveBeenCalledWith('words')
})

it('marks a link for the app as a link, or copies it as text if the browser refuses that', async () => {
  const link = 'https://app.example/members/1'
  await copyAppLink(link)
  const [[{content}]] = clipboard.write.mock.lastCall as [[Item]]
  expect(await (await content['text/uri-list'])?.text()).toBe(link)
  expect(clipboard.writeText).not.toHaveBeenCalled()

  clipboard.write.mockRejectedValue(new Error('NotAllowed'))
  clipboard.writeText.mockResolvedValue(undefined)
  await copyAppLink(link)
  expect(clipboard.writeText).toHaveBeenCalledWith(link)
})

it('waits for the text on a phone', async () => {
  useBrowser(false)
  await copyText(Promise.resolve('words'))
  expect(setStringAsync).toHaveBeenCalledWith('words')
})
