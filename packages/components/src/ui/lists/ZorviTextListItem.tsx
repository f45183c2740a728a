import ChevronRight from 'lucide-react-native/icons/chevron-right'
import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export type ZorviTextListItemProps = {
  Icon?: ButtonIcon
  LeftElement?: ReactNode
  RightElement?: ReactNode
  badge?: ReactNode
  busy?: boolean
  chevron?: boolean
  color?: string
  description?: string
  descriptionStyle?: StyleProp<TextStyle>
  isNew?: boolean
  onPress?: () => void
  /** Style of the title. */
  style?: StyleProp<TextStyle>
  testID?: string
  title: string
}

/** A row of a settings list. */
export function ZorviTextListItem({
  Icon,
  LeftElement,
  RightElement,
  badge,
  busy = false,
  chevron = true,
  color = NewPalette.fg,
  description,
  descriptionStyle,
  isNew = false,
  onPress,
  style,
  testID,
  title,
}: ZorviTextListItemProps) {
  const {t} = useTranslation()
  const left = LeftElement ?? (Icon && <Icon color={color} size={24} />)

  const renderRight = () => {
    if (RightElement) return RightElement
    if (busy) return <Spinner color={NewPalette.grey[500]} />
    return chevron && <ChevronRight color={color} size={24} />
  }

  // Keeps a description closer to its own title than to the next one.
  const rowStyle = [styles.row, Boolean(description) && styles.described]
  const content = (
    <>
      <View style={styles.leftEnd}>
        {left && <View style={styles.leftElement}>{left}</View>}
        <View style={styles.texts}>
          <View style={styles.titleRow}>
            <ZorviTypography color={color} numberOfLines={1} style={[styles.title, style]}>
              {title}
            </ZorviTypography>
            {isNew && (
              <GreenBadge containerStyle={styles.badge} size="tiny" value={t('shared:new')} />
            )}
            {badge && <View style={styles.badge}>{badge}</View>}
          </View>
          {description ? (
            <ZorviTypography
              color={NewPalette.grey[500]}
              style={descriptionStyle}
              variant="body2-regular"
            >
              {description}
            </ZorviTypography>
          ) : null}
        </View>
      </View>
      {renderRight()}
    </>
  )
  // No button role without an action.
  if (!onPress) {
    return (
      <View style={rowStyle} testID={testID}>
        {content}
      </View>
    )
  }
  return (
    <FadingPressable
      aria-busy={busy}
      hitSlop={8}
      onPress={onPress}
      role="button"
      style={rowStyle}
      testID={testID}
    >
      {content}
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  badge: {marginLeft: 10},
  described: {paddingVertical: 4},
  leftElement: {paddingRight: StyleConstants.SPACING},
  leftEnd: {...ViewStyles.Row, flexShrink: 1, maxWidth: '90%'},
  row: {...ViewStyles.Row, justifyContent: 'space-between', minHeight: 36, width: '100%'},
  texts: {flexShrink: 1},
  title: {...TextStyles[500], flexShrink: 1},
  titleRow: ViewStyles.Row,
})
