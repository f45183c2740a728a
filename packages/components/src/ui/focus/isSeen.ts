/** Whether a page shows the element: screens behind the open one keep theirs. */
export const isSeen = (element: unknown): element is HTMLElement =>
  element instanceof HTMLElement &&
  element !== document.body &&
  getComputedStyle(element).visibility !== 'hidden' &&
  element.getClientRects().length > 0
