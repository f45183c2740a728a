import {setStringAsync} from 'expo-clipboard'

/**
 * Fails when nothing was copied. A browser takes a text only during a press: one that is still being asked for
 * is promised to it meanwhile, so call this before any wait.
 */
export const copyText = async (text: Promise<string> | string): Promise<void> => {
  const {ClipboardItem, navigator} = globalThis
  // Phones have none, nor have pages that came over a plain line.
  const clipboard = navigator?.clipboard
  if (!clipboard) await setStringAsync(await text)
  else if (typeof text === 'string' || !ClipboardItem) await clipboard.writeText(await text)
  else {
    const content = text.then(words => new Blob([words], {type: 'text/plain'}))
    // The text's own failure comes first, and tells more.
    await Promise.all([text, clipboard.write([new ClipboardItem({'text/plain': content})])])
  }
}
