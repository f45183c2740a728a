import {memo, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {
  EmojiKeyboard,
  emojisByCategory,
  type EmojiType,
  en as englishCategories,
  ja as japaneseCategories,
} from 'rn-emoji-keyboard'
import {AnalyticsEvent} from '../../features/analytics/AnalyticsEvent'
import {useLoggingService} from '../../features/analytics/LoggingContext'
import {isDarkPalette, NewPalette} from '../look/palette'
import {useTranslation} from '../translations/useTranslation'
import {DialogWrapper} from './DialogWrapper'
import {
  applySymbolSkinTone,
  type ReactionTone,
  resolveSymbolTone,
  resolveTonelessSymbol,
} from './skinTones'
import {useRecentEmojiPersistence} from './useRecentEmojiPersistence'

export type EmojiSelection = {
  /** Without its skin tone. */
  symbol: string
  tone: ReactionTone
  toneEnabled: boolean
}

type EmojiPickerProps = {
  /** The tone in which emoji that have one are shown. */
  defaultTone?: ReactionTone
  onDismiss: () => void
  /** The picker stays open until the caller closes it. */
  onSelect: (selection: EmojiSelection) => void
  saveRecentSelection?: boolean
  visible: boolean
}

const context = 'chat'

export const EmojiPicker = memo(function EmojiPicker({
  defaultTone,
  onDismiss,
  onSelect,
  saveRecentSelection = true,
  visible,
}: EmojiPickerProps) {
  const logging = useLoggingService()

  useEffect(() => {
    if (visible) logging.logEvent(AnalyticsEvent.Reactions_EmojiDialog_Opened, {context})
  }, [logging, visible])

  const handleDismiss = () => {
    logging.logEvent(AnalyticsEvent.Reactions_EmojiDialog_Closed, {context})
    onDismiss()
  }

  const handleSelect = ({emoji, toneEnabled}: EmojiType) => {
    const symbol = resolveTonelessSymbol(emoji)
    const tone = resolveSymbolTone(emoji)
    logging.logEvent(AnalyticsEvent.Reactions_EmojiDialog_EmojiSelected, {context, symbol, tone})
    onSelect({symbol, tone, toneEnabled})
  }

  return (
    <DialogWrapper onDismiss={handleDismiss} visible={visible}>
      <EmojiGrid
        defaultTone={defaultTone}
        onSelect={handleSelect}
        saveRecentSelection={saveRecentSelection}
      />
    </DialogWrapper>
  )
})

type EmojiGridProps = {
  defaultTone?: ReactionTone
  onSelect: (emoji: EmojiType) => void
  saveRecentSelection: boolean
}

/** Apart from the picker, so that the keyboard's tables load when it first opens. */
function EmojiGrid({defaultTone, onSelect, saveRecentSelection}: EmojiGridProps) {
  const {i18n} = useTranslation()
  return (
    <View style={styles.grid}>
      {saveRecentSelection && <RecentEmoji />}
      <EmojiKeyboard
        disableSafeArea
        emojisByCategory={inTone(defaultTone)}
        enableCategoryChangeAnimation={false}
        enableRecentlyUsed={saveRecentSelection}
        enableSearchBar
        onEmojiSelected={onSelect}
        styles={keyboardStyles}
        theme={isDarkPalette ? darkTheme : undefined}
        translation={i18n.language.startsWith('ja') ? japaneseCategories : englishCategories}
      />
    </View>
  )
}

function RecentEmoji() {
  useRecentEmojiPersistence()
  return null
}

const inTone = (tone: ReactionTone | undefined) =>
  tone
    ? emojisByCategory.map(category => ({
        ...category,
        data: category.data.map(record =>
          record.toneEnabled
            ? {...record, emoji: applySymbolSkinTone({symbol: record.emoji, tone})}
            : record,
        ),
      }))
    : emojisByCategory

const {fg, grey, secondary} = NewPalette

const darkTheme = {
  backdrop: '#16161888',
  category: {
    container: grey[200],
    containerActive: secondary.base,
    icon: secondary.base,
    iconActive: fg,
  },
  container: grey[100],
  header: fg,
  knob: grey[200],
  search: {background: grey[200], icon: fg, placeholder: grey[500], text: fg},
  skinTonesContainer: grey[200],
}

const keyboardStyles = {
  // With recent picks there are more categories than a phone is wide: the bar scrolls.
  category: {container: {alignItems: 'stretch', maxWidth: '100%'}},
  container: {elevation: 0, shadowOpacity: 0},
} as const

const styles = StyleSheet.create({grid: {height: 400, overflow: 'hidden', width: '100%'}})
