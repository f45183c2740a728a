import {useLastVisits, useOpenedItems, type VisitedScreen} from './lastVisits'
import {type DatedItem, findNewIds} from './newItems'

type BadgedContent = {
  allContent: readonly DatedItem[]
  communityId: string
  screen: VisitedScreen
}

/** Which items of a group's screen came after the person last looked there. */
export const useNewBadging = ({allContent, communityId, screen}: BadgedContent) => {
  const lastVisits = useLastVisits(communityId)
  const {addOpened, isOpened} = useOpenedItems()
  const newContentIds: ReadonlySet<string> = new Set(
    lastVisits && findNewIds(allContent, lastVisits[screen]).filter(itemId => !isOpened(itemId)),
  )
  /** The mark goes a moment later, when what was pressed is open. */
  const clearNewBadge = (itemId: string) => {
    if (newContentIds.has(itemId)) setTimeout(() => addOpened(itemId), 2000)
  }
  return {clearNewBadge, newContentIds}
}
