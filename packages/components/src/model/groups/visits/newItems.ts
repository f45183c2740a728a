/** Anything that a group's screens list and that may be new to somebody. */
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
