import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle} from 'react-native'
import {GreenBadge, type GreenBadgeProps} from '@/ui/badges/GreenBadge'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {InfoBubble} from '@/ui/tips/InfoBubble'
import {ZorviSwitch} from './ZorviSwitch'

type SwitchControlProps = {
  Badge?: ReactNode
  Icon?: ButtonIcon
  LeftComponent?: ReactNode
  /** Ignored if there is a `Badge`. */
  badge?: GreenBadgeProps['value']
  description?: string
  disabled?: boolean
  infoBubble?: {body: string; learnMoreUrl?: string; title: string}
  loading?: boolean
  onValue: (value: boolean) => void
  style?: StyleProp<ViewStyle>
  switchHidden?: boolean
  testID?: string
  title: string
  titleStyle?: StyleProp<TextStyle>
  value: boolean
}

/** A setting: title and description on the left, its switch on the right. */
export function SwitchControl({
  Badge,
  Icon,
  LeftComponent,
  badge,
  description,
  disabled = false,
  infoBubble,
  loading = false,
  onValue,
  style,
  switchHidden = false,
  testID,
  title,
  titleStyle,
  value,
}: SwitchControlProps) {
  return (
    <View style={[styles.row, description ? styles.topAligned : null, style]}>
      {Icon && (
        <>
          <View style={styles.icon}>
            <Icon color={disabled ? NewPalette.grey[200] : NewPalette.grey[500]} size={24} />
          </View>
          <Spacer size={StyleConstants.SPACING / 2} />
        </>
      )}
      {LeftComponent}
      <View style={styles.texts}>
        <View style={ViewStyles.Row}>
          <ZorviTypography
            // The switch has the title as its accessible name.
            aria-hidden={!switchHidden && !loading}
            color={NewPalette.grey[990]}
            style={[styles.title, titleStyle, disabled && styles.disabledTitle]}
            variant="body1-medium"
          >
            {title}
          </ZorviTypography>
          {infoBubble && (
            <InfoBubble
              bodyText={infoBubble.body}
              learnMoreUrl={infoBubble.learnMoreUrl}
              size={22}
              titleText={infoBubble.title}
            />
          )}
          {Badge ? (
            <View style={styles.badgeElement}>{Badge}</View>
          ) : badge ? (
            <GreenBadge
              borderRadius={StyleConstants.LESS_ROUNDNESS}
              containerStyle={styles.badge}
              size="smedium"
              value={badge}
            />
          ) : null}
        </View>
        {description ? (
          <ZorviTypography
            aria-hidden={!switchHidden && !loading}
            color={NewPalette.grey[950]}
            variant="body2-regular"
          >
            {description}
          </ZorviTypography>
        ) : null}
      </View>
      {switchHidden ? null : loading ? (
        <Spinner color={NewPalette.grey[500]} />
      ) : (
        <ZorviSwitch
          // Part of the switch's name: read on its own, the description would seem to belong to the switch
          // above.
          accessibilityLabel={description ? `${title}, ${description}` : title}
          disabled={disabled}
          onChange={onValue}
          testID={testID}
          value={value}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  badge: {marginLeft: 8},
  badgeElement: {paddingLeft: 8},
  disabledTitle: {color: NewPalette.grey[200]},
  icon: {alignSelf: 'center'},
  row: ViewStyles.Row,
  texts: {flex: 1, marginRight: 5},
  title: {flexShrink: 1},
  topAligned: {alignItems: 'flex-start'},
})
