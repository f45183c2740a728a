/** The heading of what is open: a flow's earlier steps, which nobody sees, keep theirs. */
export const findHeading = (frame: HTMLElement) => {
  const headings = [...frame.querySelectorAll('h1, h2, [role="heading"]')]
  return headings.length > 1 ? headings.find(heading => heading.checkVisibility()) : headings[0]
}

/** Tells the heading now, and again soon after the content has changed. */
export const followHeading = (
  frame: HTMLElement,
  onHeading: (heading: Element | undefined) => void,
) => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const look = () => {
    timer = undefined
    onHeading(findHeading(frame))
  }
  look()
  // To look makes the browser lay the page out, and a list that is scrolled changes with every row.
  const observer = new MutationObserver(() => {
    timer ??= setTimeout(look, 200)
  })
  observer.observe(frame, {characterData: true, childList: true, subtree: true})
  return () => {
    clearTimeout(timer)
    observer.disconnect()
  }
}
