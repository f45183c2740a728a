/**
 * For a field that shows less than what is typed: a browser moves the caret to the end of a text
 * that it didn't expect.
 */
export const keepCaret = (field: unknown, clean: (text: string) => string) => {
  if (typeof HTMLInputElement === 'undefined' || !(field instanceof HTMLInputElement)) return
  const typed = field.value
  const caret = clean(typed.slice(0, field.selectionStart ?? undefined)).length
  // The cleaned text is there once the event is over.
  queueMicrotask(() => {
    if (field.value !== typed) field.setSelectionRange(caret, caret)
  })
}
