/** An item on a group's screen that can have a "new" badge. */
export type DatedItem = {
  createdAt?: number
  creationTimestamp?: number
  eventId?: string
  id?: string
  prospectiveUserId?: string
  shopId?: string
}

const idOf = ({eventId, id, prospectiveUserId, shopId}: DatedItem) =>
  eventId || id || shopId || prospectiveUserId || ''

export const findNewIds = (items: readonly DatedItem[], since: number) =>
  items
    .filter(({createdAt, creationTimestamp}) => (createdAt || creationTimestamp || 0) > since)
    .map(idOf)
