/**
 * Handles each item, even if an earlier one fails. The errors are thrown afterwards, so that all of them are
 * reported.
 */
export function handleEach<Item>(items: Iterable<Item>, handle: (item: Item) => void) {
  const errors: unknown[] = []
  for (const item of items) {
    try {
      handle(item)
    } catch (error) {
      // Nested calls throw their errors together.
      if (error instanceof AggregateError) errors.push(...(error.errors as unknown[]))
      else errors.push(error)
    }
  }
  if (errors.length > 1) throw new AggregateError(errors, `${errors.length} items failed`)
  if (errors.length > 0) throw errors[0]
}
