/**
 * Keeps the caret in place in a field that removes characters while the user types. Browsers move it to the
 * end when the value differs from what was typed.
 */
export const preserveCaret = (field: unknown, clean: (text: string) => string) => {
  if (typeof HTMLInputElement === 'undefined' || !(field instanceof HTMLInputElement)) return
  const typed = field.value
  const caret = clean(typed.slice(0, field.selectionStart ?? undefined)).length
  // The cleaned text is rendered after the event.
  queueMicrotask(() => {
    if (field.value !== typed) field.setSelectionRange(caret, caret)
  })
}
