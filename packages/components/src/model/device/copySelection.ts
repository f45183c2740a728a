/** Copies with `execCommand`, for browsers that refuse the Clipboard API. Returns whether it worked. */
export const copySelection = (text: string): boolean => {
  const focused = document.activeElement
  const selection = document.getSelection()
  const ranges = Array.from({length: selection?.rangeCount ?? 0}, (_, index) =>
    selection?.getRangeAt(index),
  )
  // Safari only copies if something is selected. Outside an open dialog, nothing can be.
  const selected = document.createElement('span')
  selected.textContent = text
  selected.ariaHidden = 'true'
  selected.style.cssText =
    'position: fixed; top: 0; opacity: 0; white-space: pre; user-select: text; -webkit-user-select: text'
  const dialog = focused?.closest('[aria-modal]') ?? document.body
  dialog.append(selected)
  selection?.selectAllChildren(selected)

  let isCopied = false
  // Without this, the clipboard would also get the text's font and color.
  const setPlainText = (event: ClipboardEvent) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    event.clipboardData?.setData('text/plain', text)
    isCopied = event.clipboardData !== null
  }
  window.addEventListener('copy', setPlainText, true)
  try {
    return document.execCommand('copy') && isCopied
  } finally {
    window.removeEventListener('copy', setPlainText, true)
    selected.remove()
    selection?.removeAllRanges()
    for (const range of ranges) if (range) selection?.addRange(range)
    if (focused instanceof HTMLElement && focused !== document.activeElement) {
      focused.focus({preventScroll: true})
    }
  }
}
