import {memo, useEffect} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  type ReactionTone,
  resolveSymbolTone,
  resolveTonelessSymbol,
} from '@/model/chat/reactions/skinTones'
import {DialogWrapper} from './DialogWrapper'
import type {KeyboardEmoji} from './emojiAtoms'
import {EmojiKeyboard} from './EmojiKeyboard'

export type EmojiSelection = {
  /** The emoji without its skin tone. */
  symbol: string
  tone: ReactionTone
  toneEnabled: boolean
}

type EmojiPickerProps = {
  /** Initial skin tone for emoji that support it. */
  defaultTone?: ReactionTone
  onDismiss: () => void
  /** The caller has to close the picker. */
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

  const handleSelect = ({emoji, toneEnabled}: KeyboardEmoji) => {
    const symbol = resolveTonelessSymbol(emoji)
    const tone = resolveSymbolTone(emoji)
    logging.logEvent(AnalyticsEvent.Reactions_EmojiDialog_EmojiSelected, {context, symbol, tone})
    onSelect({symbol, tone, toneEnabled})
  }

  return (
    <DialogWrapper onDismiss={handleDismiss} visible={visible}>
      <EmojiKeyboard
        defaultTone={defaultTone}
        onSelect={handleSelect}
        withRecent={saveRecentSelection}
      />
    </DialogWrapper>
  )
})
