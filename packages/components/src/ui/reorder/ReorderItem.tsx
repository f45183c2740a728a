import {type ReactNode, useContext} from 'react'
import {ReorderContext} from './ReorderContext'

export type ReorderItemProps = {
  isSelected: boolean
  onLongPress?: () => void
  /** Only set while an item is selected. Otherwise the item keeps its own `onPress`. */
  onPress?: () => void
}

export function ReorderItem({
  children,
  id,
}: {
  children: (props: ReorderItemProps) => ReactNode
  id: string
}) {
  const {enabled, onSelectItem, selectedItemId} = useContext(ReorderContext)
  if (!enabled) return children({isSelected: false})
  const select = () => onSelectItem(id)
  return children({
    isSelected: selectedItemId === id,
    onLongPress: select,
    ...(selectedItemId && {onPress: select}),
  })
}
