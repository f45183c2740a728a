import {type RefObject, useEffectEvent, useLayoutEffect, useRef} from 'react'

/** Finds line breaks by the position of each character, since the DOM has no API for lines. */
const readLines = (element: HTMLElement) => {
  const lines: string[] = []
  const range = document.createRange()
  const textNodes = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  let lineTop = -Infinity
  while (textNodes.nextNode()) {
    const node = textNodes.currentNode
    const text = node.textContent ?? ''
    for (let index = 0; index < text.length; index++) {
      range.setStart(node, index)
      range.setEnd(node, index + 1)
      const box = range.getClientRects()[0]
      if (box && box.top > lineTop + box.height / 2) {
        lineTop = box.top
        lines.push('')
      }
      if (lines.length > 0) lines[lines.length - 1] += text[index]
    }
  }
  return lines
}

/** Returns props for a Text that report the content of each line, initially and when the text changes. */
export const useTextLines = (
  text: string,
  onLines: (lines: string[]) => void,
): {ref?: RefObject<HTMLElement | null>} => {
  const ref = useRef<HTMLElement>(null)
  const report = useEffectEvent(() => {
    if (ref.current && typeof document !== 'undefined') onLines(readLines(ref.current))
  })
  useLayoutEffect(() => report(), [text])
  return {ref}
}
