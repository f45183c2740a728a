import type {FlashListProps} from '@shopify/flash-list'
import {type ReactNode, useMemo} from 'react'
import {View} from 'react-native'
import {ProfiledList} from '@/ui/lists/ProfiledList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {MediaGridItem, type MediaGridItemProps} from './MediaGridItem'

/** A custom cell after the media. */
type CustomCell = {id: string; render: () => ReactNode}

type Cell =
  | (CustomCell & {type: 'custom'})
  | {id: string; props: MediaGridItemProps; type: 'grid-item'}
  | {id: string; type: 'spacer'}

type MediaGridProps = Omit<FlashListProps<Cell>, 'data' | 'numColumns' | 'renderItem'> & {
  data?: readonly MediaGridItemProps[]
  gap?: number
  numColumns?: number
  trailingElements?: readonly CustomCell[]
}

const noCells: readonly CustomCell[] = []

/** Fills the last row with spacers, since its cells would otherwise grow. */
const buildCells = (
  data: readonly MediaGridItemProps[],
  trailingElements: readonly CustomCell[],
  numColumns: number,
): Cell[] => {
  const cells: Cell[] = [
    ...data.map(props => ({id: props.media.photoId ?? '', props, type: 'grid-item'}) as const),
    ...trailingElements.map(element => ({...element, type: 'custom'}) as const),
  ]
  while (cells.length % numColumns) cells.push({id: `spacer-${cells.length}`, type: 'spacer'})
  return cells
}

/** A grid of photos and videos. */
export function MediaGrid({
  data,
  gap = StyleConstants.SPACING / 2,
  numColumns = 1,
  trailingElements = noCells,
  ...list
}: MediaGridProps) {
  const cells = useMemo(
    () => data && buildCells(data, trailingElements, numColumns),
    [data, numColumns, trailingElements],
  )

  const renderItem = ({index, item}: {index: number; item: Cell}) => {
    const column = index % numColumns
    const isLast = column === numColumns - 1
    return (
      <View
        style={{
          flex: 1,
          paddingLeft: column === 0 ? 0 : isLast ? gap : gap / 2,
          paddingRight: isLast ? 0 : column === 0 ? gap : gap / 2,
          paddingTop: index < numColumns ? 0 : gap,
        }}
      >
        {item.type === 'grid-item' && <MediaGridItem {...item.props} />}
        {item.type === 'custom' && item.render()}
      </View>
    )
  }

  return (
    <ProfiledList
      {...list}
      data={cells}
      getItemType={({type}) => type}
      keyExtractor={({id}) => id}
      name="Media"
      // Disabled so that new media, which come first, scroll into view.
      maintainVisibleContentPosition={{disabled: true}}
      numColumns={numColumns}
      renderItem={renderItem}
    />
  )
}
