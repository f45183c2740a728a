/** Hermes doesn't implement Array.prototype.toSorted. */
if (!('toSorted' in Array.prototype)) {
  Object.defineProperty(Array.prototype, 'toSorted', {
    configurable: true,
    value: function toSorted<Item>(
      this: Iterable<Item>,
      compare?: (one: Item, other: Item) => number,
    ) {
      return [...this].sort(compare)
    },
    writable: true,
  })
}
