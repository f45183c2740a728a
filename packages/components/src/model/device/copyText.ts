import {setStringAsync} from 'expo-clipboard'
import {copySelection} from './copySelection'

const writeToClipboard = async (text: Promise<string> | string) => {
  const {ClipboardItem, navigator} = globalThis
  if (typeof text === 'string' || !ClipboardItem) {
    await navigator.clipboard.writeText(await text)
    return
  }
  const content = text.then(words => new Blob([words], {type: 'text/plain'}))
  // If loading the text fails, its error is more specific than the clipboard's.
  await Promise.all([text, navigator.clipboard.write([new ClipboardItem({'text/plain': content})])])
}

/**
 * Rejects if nothing was copied. Browsers only allow copying during a press, so call this before any `await`:
 * a text that is still loading can be passed as a promise.
 */
export const copyText = async (text: Promise<string> | string): Promise<void> => {
  // Phones have no document.
  if (typeof document === 'undefined') {
    await setStringAsync(await text)
    return
  }
  try {
    await writeToClipboard(text)
  } catch (error) {
    // The Clipboard API is missing on pages without HTTPS, and can be blocked by a permission or a frame.
    if (!copySelection(await text)) throw error
  }
}

/**
 * Copies a link that the app opens on its first start. iOS only reports a copied link to the app if the clipboard
 * has it as a URL, and Safari copies text without that type. Other browsers refuse to write the type.
 */
export const copyAppLink = async (link: string): Promise<void> => {
  const ofType = (type: string) => ({[type]: new Blob([link], {type})})
  try {
    const item = new ClipboardItem({...ofType('text/plain'), ...ofType('text/uri-list')})
    await navigator.clipboard.write([item])
  } catch {
    await copyText(link)
  }
}
