import {useState} from 'react'

/**
 * Keeps the order of groups while the drawer is open, and adds new ones at the end. Otherwise,
 * names that load meanwhile could move the group that the user is about to tap.
 */
export const useStableOrder = (sortedIds: string[], isOpen: boolean) => {
  const [order, setOrder] = useState(sortedIds)
  const next = isOpen
    ? [
        ...order.filter(id => sortedIds.includes(id)),
        ...sortedIds.filter(id => !order.includes(id)),
      ]
    : sortedIds
  if (next.join() !== order.join()) setOrder(next)
  return next
}
