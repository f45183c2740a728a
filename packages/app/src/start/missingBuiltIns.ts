/** Lists that are sorted without changing: the phones' script engine has all their like but this one. */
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
