import {useMemo, useRef, useState} from 'react'
import {type FlatList, Pressable, StyleSheet, Text, View} from 'react-native'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviContextualMenuFlatList} from '@/ui/overlays/menus/ZorviContextualMenuFlatList'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {EmojiSection} from './emojiSections'
import type {NamedEmoji} from './emojiTable'

type Row = {emoji: readonly NamedEmoji[]; title?: TextKey}

const ROW_HEIGHT = 44
const minCellWidth = 40

/** Section titles are rows of the same height, so the offset of each section can be calculated. */
const groupIntoRows = (sections: readonly EmojiSection[], columns: number) => {
  const rows: Row[] = []
  const starts = sections.map(({emoji, title}) => {
    const start = rows.length
    if (title) rows.push({emoji: [], title})
    for (let first = 0; first < emoji.length; first += columns) {
      rows.push({emoji: emoji.slice(first, first + columns)})
    }
    return start
  })
  return {rows, starts}
}

type EmojiGridProps = {
  onSelect: (emoji: string) => void
  sections: readonly EmojiSection[]
  width: number
}

export function EmojiGrid({onSelect, sections, width}: EmojiGridProps) {
  const {t} = useTranslation()
  const list = useRef<FlatList<Row>>(null)
  const [active, setActive] = useState(0)
  const columns = Math.floor(width / minCellWidth)
  const {rows, starts} = useMemo(() => groupIntoRows(sections, columns), [columns, sections])

  return (
    <View style={styles.grid}>
      {sections.length > 1 && (
        <View role="tablist" style={styles.tabs}>
          {sections.map(({Icon, title}, position) => (
            <ChoicePressable
              accessibilityLabel={title && t(title)}
              isChosen={position === active}
              key={title}
              onPress={() => {
                list.current?.scrollToIndex({animated: false, index: starts[position] ?? 0})
                setActive(position)
              }}
              role="tab"
              style={[styles.tab, position === active && styles.activeTab]}
            >
              {Icon && (
                <Icon
                  color={position === active ? NewPalette.white : NewPalette.secondary.base}
                  size={20}
                />
              )}
            </ChoicePressable>
          ))}
        </View>
      )}
      <ZorviContextualMenuFlatList
        data={rows}
        getItemLayout={(_, index) => ({index, length: ROW_HEIGHT, offset: ROW_HEIGHT * index})}
        keyExtractor={(_, index) => `${index}`}
        keyboardShouldPersistTaps="handled"
        onScroll={({nativeEvent}) => {
          const top = Math.round(nativeEvent.contentOffset.y / ROW_HEIGHT)
          setActive(starts.findLastIndex(start => start <= top))
        }}
        ref={list}
        renderItem={({item: {emoji, title}}) =>
          title ? (
            <ZorviTypography role="heading" style={styles.title} variant="body2-semibold">
              {t(title)}
            </ZorviTypography>
          ) : (
            <View style={styles.row}>
              {emoji.map(({emoji: symbol, name}) => (
                <Pressable
                  accessibilityLabel={name}
                  key={symbol}
                  onPress={() => onSelect(symbol)}
                  role="button"
                  style={({pressed}) => [
                    styles.cell,
                    {width: width / columns},
                    pressed && styles.pressed,
                  ]}
                >
                  <Text allowFontScaling={false} style={styles.emoji}>
                    {symbol}
                  </Text>
                </Pressable>
              ))}
            </View>
          )
        }
        scrollEventThrottle={50}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  activeTab: {backgroundColor: NewPalette.secondary.base},
  cell: {
    alignItems: 'center',
    borderRadius: StyleConstants.LESS_ROUNDNESS,
    height: ROW_HEIGHT,
    justifyContent: 'center',
    overflow: 'hidden',
  },
  emoji: {color: NewPalette.fg, fontSize: 28},
  grid: {flex: 1, gap: 8},
  pressed: {backgroundColor: NewPalette.grey[200]},
  row: {flexDirection: 'row'},
  tab: {
    alignItems: 'center',
    borderRadius: StyleConstants.LESS_ROUNDNESS,
    flex: 1,
    height: 36,
    justifyContent: 'center',
  },
  tabs: {flexDirection: 'row'},
  title: {height: ROW_HEIGHT, lineHeight: ROW_HEIGHT},
})
