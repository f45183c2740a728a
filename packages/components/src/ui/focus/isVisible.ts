/** Whether the element is visible: screens behind the current one stay in the DOM. */
export const isVisible = (element: unknown): element is HTMLElement =>
  element instanceof HTMLElement &&
  element !== document.body &&
  getComputedStyle(element).visibility !== 'hidden' &&
  element.getClientRects().length > 0
