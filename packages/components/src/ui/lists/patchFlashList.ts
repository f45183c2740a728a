import {RecyclerViewManager} from '@shopify/flash-list/dist/recyclerview/RecyclerViewManager'

let isDone = false

/**
 * Patches FlashList, which throws when a list got shorter and it still renders or measures a removed row.
 * Here, removed rows are skipped, and the last row's layout is used instead. Remove when the library's issues
 * 2291 and 2440 are fixed.
 */
export const patchFlashList = () => {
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
