import {useDeferredValue, useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {
  type ReactionTone,
  resolveTonelessSymbol,
  ToneWhitelist,
} from '@/model/chat/reactions/skinTones'
import {NormalizeForSearch} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {useAnnouncement} from '@/ui/announcements/useAnnouncement'
import {Spinner} from '@/ui/buttons/Spinner'
import {SearchInput} from '@/ui/inputs/SearchInput'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {KeyboardEmoji} from './emojiAtoms'
import {EmojiGrid} from './EmojiGrid'
import {emojiSections, withSkinTone} from './emojiSections'
import {type NamedEmoji, useEmojiTable} from './emojiTable'
import {ToneChooser} from './ToneChooser'
import {useRecentEmojiPersistence} from './useRecentEmojiPersistence'

type EmojiKeyboardProps = {
  defaultTone?: ReactionTone
  onSelect: (pick: KeyboardEmoji) => void
  /** Shows the recently used emoji and adds new selections to them. */
  withRecent: boolean
}

const nothing: NamedEmoji[] = []

export function EmojiKeyboard({defaultTone = 'none', onSelect, withRecent}: EmojiKeyboardProps) {
  const {t} = useTranslation()
  const [query, setQuery] = useState('')
  const [tone, setTone] = useState(defaultTone)
  const [width, setWidth] = useState(0)
  const [recent, addRecentEmoji] = useRecentEmojiPersistence()
  const {data = nothing, isError, isFetching, refetch} = useEmojiTable()
  const searchText = NormalizeForSearch(useDeferredValue(query))

  const table = useMemo(() => withSkinTone(data, tone), [data, tone])
  const sections = useMemo(
    () =>
      searchText
        ? [{emoji: table.filter(({words}) => words.includes(searchText))}]
        : emojiSections(table, withRecent ? recent : []),
    [recent, table, searchText, withRecent],
  )
  const isNothingFound = table.length > 0 && sections.every(({emoji}) => emoji.length === 0)
  useAnnouncement(isNothingFound ? t('emoji:notFound') : '')

  const select = (emoji: string) => {
    const pick = {emoji, toneEnabled: ToneWhitelist.has(resolveTonelessSymbol(emoji))}
    if (withRecent) addRecentEmoji(pick)
    onSelect(pick)
  }

  return (
    <View onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)} style={styles.keyboard}>
      <ToneChooser onChange={setTone} tone={tone}>
        <SearchInput
          containerStyle={styles.search}
          onChangeText={setQuery}
          placeholder={t('emoji:search')}
          returnKeyType="search"
          value={query}
        />
      </ToneChooser>
      {isError && <RetryNote isBusy={isFetching} onRetry={() => void refetch()} />}
      {table.length === 0 && !isError && <Spinner size="large" style={styles.note} />}
      {isNothingFound && (
        <ZorviTypography align="center" color={NewPalette.grey[500]} style={styles.note}>
          {t('emoji:notFound')}
        </ZorviTypography>
      )}
      {table.length > 0 && width > 0 && !isNothingFound && (
        <EmojiGrid
          key={searchText}
          onSelect={select}
          sections={sections}
          width={width - 2 * StyleConstants.SPACING}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  keyboard: {
    gap: 8,
    height: 400,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: StyleConstants.SPACING,
    width: '100%',
  },
  note: {padding: 2 * StyleConstants.SPACING},
  search: {flex: 1},
})
