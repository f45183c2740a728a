import {useState} from 'react'

/**
 * Names may arrive while somebody reaches for a group: those in an open drawer keep their places, and
 * others come below them.
 */
export const useOrderOfOpening = (sortedIds: string[], isOpen: boolean) => {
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
