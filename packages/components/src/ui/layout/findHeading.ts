/** The heading of what is open: a flow's earlier steps, which nobody sees, keep theirs. */
export const findHeading = (frame: HTMLElement) => {
  const headings = [...frame.querySelectorAll('h1, h2, [role="heading"]')]
  return headings.length > 1 ? headings.find(heading => heading.checkVisibility()) : headings[0]
}
