import SmilePlus from 'lucide-react-native/icons/smile-plus'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import type {ReactionEntry} from '@/model/chat/reactions/reactionRecords'
import {
  groupSortedBySymbol,
  resolveToneAppliedReactionSymbol,
} from '@/model/chat/reactions/reactionRules'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {selectedState} from '@/ui/look/selectedState'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type CountsProps = {
  containerStyle?: StyleProp<ViewStyle>
  onLongPressCount: (reactions: readonly ReactionEntry[]) => void
  onPressAdd: () => void
  onPressCount: (reactions: readonly ReactionEntry[]) => void
  /** By reaction id. */
  reactions: Readonly<Record<string, ReactionEntry>>
}

/** The reactions to a message, with a count for each emoji. */
export function ReactionCounts({
  containerStyle,
  onLongPressCount,
  onPressAdd,
  onPressCount,
  reactions,
}: CountsProps) {
  const userId = useSelector((state: AuthRootState) => selectActiveUserId(state))
  const groups = [...groupSortedBySymbol(Object.values(reactions))]
  if (groups.length === 0) return null
  return (
    <View style={[styles.row, containerStyle]}>
      {groups.map(([symbol, group]) => {
        const isOwn = group.some(reaction => reaction.userId === userId)
        const shown = new Set(group.map(resolveToneAppliedReactionSymbol))
        return (
          <FadingPressable
            accessibilityLabel={`${symbol} ${group.length}`}
            {...selectedState(isOwn)}
            hitSlop={buttonHitSlop}
            key={symbol}
            onLongPress={() => onLongPressCount(group)}
            onPress={() => onPressCount(group)}
            role="button"
            style={[styles.pill, isOwn && styles.own]}
          >
            <ZorviTypography
              color={isOwn ? NewPalette.secondary.base : NewPalette.fg}
              variant="body2-regular"
            >
              {[...shown].join('')} {group.length}
            </ZorviTypography>
          </FadingPressable>
        )
      })}
      <FadingPressable
        accessibilityLabel={t('chats:addReaction')}
        hitSlop={buttonHitSlop}
        onPress={onPressAdd}
        role="button"
        style={styles.pill}
      >
        <SmilePlus color={NewPalette.grey[500]} size={14} />
        <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
          +
        </ZorviTypography>
      </FadingPressable>
    </View>
  )
}

const buttonHitSlop = {bottom: 8, left: 4, right: 4, top: 8}

const styles = StyleSheet.create({
  own: {borderColor: NewPalette.secondary.base},
  pill: {
    ...ViewStyles.Row,
    backgroundColor: NewPalette.bg,
    borderColor: NewPalette.grey[200],
    borderRadius: 14,
    borderWidth: 1,
    gap: 2,
    minHeight: 28,
    paddingHorizontal: 10,
  },
  row: {...ViewStyles.Row, flexWrap: 'wrap', gap: StyleConstants.SPACING / 2},
})
