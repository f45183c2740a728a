/** Whether a text field has focus. */
export const isTyping = (): boolean =>
  typeof document !== 'undefined' && document.activeElement?.matches('input, textarea') === true
