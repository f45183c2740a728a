/** The visible heading: earlier steps of a flow keep theirs in the DOM. */
export const findHeading = (frame: HTMLElement) => {
  const headings = [...frame.querySelectorAll('h1, h2, [role="heading"]')]
  return headings.length > 1 ? headings.find(heading => heading.checkVisibility()) : headings[0]
}

/** Calls `onHeading` with the current heading, and again after changes to the content. */
export const observeHeading = (
  frame: HTMLElement,
  onHeading: (heading: Element | undefined) => void,
) => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const update = () => {
    timer = undefined
    onHeading(findHeading(frame))
  }
  update()
  // Debounced: checking visibility forces a layout, and scrolling a list causes many mutations.
  const observer = new MutationObserver(() => {
    timer ??= setTimeout(update, 200)
  })
  observer.observe(frame, {characterData: true, childList: true, subtree: true})
  return () => {
    clearTimeout(timer)
    observer.disconnect()
  }
}
