import SmilePlus from 'lucide-react-native/icons/smile-plus'
import {type StyleProp, StyleSheet, Text, type ViewStyle} from 'react-native'
import type {ReactionChoice} from '@/model/chat/reactions/ReactionChoice'
import type {ReactionEntry} from '@/model/chat/reactions/reactionRecords'
import {
  type ReactionTone,
  resolveSymbolTone,
  resolveTonelessSymbol,
} from '@/model/chat/reactions/skinTones'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {useDefaultEmoji} from '@/ui/emoji/useDefaultEmoji'
import {useRecentlyUsedEmoji} from '@/ui/emoji/useRecentlyUsedEmoji'
import {FadeInView} from '@/ui/layout/FadeInView'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'

type ChooserProps = {
  containerStyle?: StyleProp<ViewStyle>
  /** The user's own reactions to the message. */
  currentSelectedReactions: readonly ReactionEntry[]
  defaultSkinTone?: ReactionTone
  /** Replaces the quick reaction at this index. */
  onLongPress?: (index: number) => void
  onMoreEmojiPress: () => void
  onPress: (choice: ReactionChoice) => void
}

/** The user's quick reactions, shown below the selected message. */
export function ReactionChooser({
  containerStyle,
  currentSelectedReactions,
  defaultSkinTone,
  onLongPress,
  onMoreEmojiPress,
  onPress,
}: ChooserProps) {
  const [defaults] = useDefaultEmoji({defaultSkinTone})
  const [recent] = useRecentlyUsedEmoji()
  const ownSymbols = new Set(
    currentSelectedReactions.map(({symbol}) => resolveTonelessSymbol(symbol)),
  )
  const options = recent ? [...defaults, recent] : defaults

  return (
    <FadeInView moveUpBy={25} style={[styles.bar, containerStyle]}>
      {options.map((shown, index) => {
        const symbol = resolveTonelessSymbol(shown)
        const isActive = ownSymbols.has(symbol)
        const isDefault = index < defaults.length
        return (
          <FadingPressable
            accessibilityLabel={shown}
            aria-pressed={isActive}
            // The index, because users can choose the same emoji twice.
            key={index}
            onLongPress={onLongPress && isDefault ? () => onLongPress(index) : undefined}
            onPress={() => onPress({index, isActive, symbol, tone: resolveSymbolTone(shown)})}
            role="button"
            style={[styles.option, isActive && styles.active]}
          >
            <Text style={styles.symbol}>{shown}</Text>
          </FadingPressable>
        )
      })}
      <FadingPressable
        accessibilityLabel={t('chats:moreReactions')}
        onPress={onMoreEmojiPress}
        role="button"
        style={styles.option}
      >
        <SmilePlus color={NewPalette.grey[950]} size={22} />
      </FadingPressable>
    </FadeInView>
  )
}

const styles = StyleSheet.create({
  active: {backgroundColor: NewPalette.grey[200]},
  bar: {
    ...ViewStyles.Row,
    backgroundColor: NewPalette.bg,
    borderColor: NewPalette.grey[200],
    borderRadius: 24,
    borderWidth: 1,
    boxShadow: '0 2px 8px #0003',
    gap: 2,
    height: 40,
    paddingHorizontal: 6,
  },
  option: {
    alignItems: 'center',
    borderRadius: 18,
    height: 36,
    justifyContent: 'center',
    width: 36,
  },
  // Some emoji are text glyphs, which take the text color.
  symbol: {color: NewPalette.fg, fontSize: 22, lineHeight: 28},
})
