import {useLastVisits, useOpenedItems, type VisitedScreen} from './lastVisits'
import {type DatedItem, findNewIds} from './newItems'

type BadgedContent = {
  allContent: readonly DatedItem[]
  communityId: string
  screen: VisitedScreen
}

/** The items on a group's screen that were created after the user's last visit. */
export const useNewBadging = ({allContent, communityId, screen}: BadgedContent) => {
  const lastVisits = useLastVisits(communityId)
  const {addOpened, isOpened} = useOpenedItems()
  const newContentIds: ReadonlySet<string> = new Set(
    lastVisits && findNewIds(allContent, lastVisits[screen]).filter(itemId => !isOpened(itemId)),
  )
  /** Removes the badge after a short delay, when the item's screen covers it. */
  const clearNewBadge = (itemId: string) => {
    if (newContentIds.has(itemId)) setTimeout(() => addOpened(itemId), 2000)
  }
  return {clearNewBadge, newContentIds}
}
