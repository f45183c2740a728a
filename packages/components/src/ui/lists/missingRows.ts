import {RecyclerViewManager} from '@shopify/flash-list/dist/recyclerview/RecyclerViewManager'

let isDone = false

/**
 * A list that has got shorter may still draw a row that is gone, or hear of its size, and the library
 * then closes the whole app. Here such a row is left out, and the last one stands for it. Remove once the
 * library's issues 2291 and 2440 are solved.
 */
export const forgiveMissingRows = () => {
  if (isDone) return
  isDone = true
  const {prototype} = RecyclerViewManager
  const {getLayout, getRenderStack} = prototype

  prototype.getLayout = function (index) {
    if (!this.hasLayout()) return getLayout.call(this, index)
    for (const row of [index, this.getDataLength() - 1]) {
      const layout = this.tryGetLayout(row)
      if (layout) return layout
    }
    return {height: 0, width: 0, x: 0, y: 0}
  }
  prototype.getRenderStack = function () {
    const rows = getRenderStack.call(this)
    const count = this.getDataLength()
    const isThere = ([, {index}]: [string, {index: number}]) => index < count
    return [...rows].every(isThere) ? rows : new Map([...rows].filter(isThere))
  }
}
