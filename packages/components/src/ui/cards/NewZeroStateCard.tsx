import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {NewZorviButton, type NewZorviButtonProps} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ZorviCard} from './ZorviCard'

type NewZeroStateCardProps = {
  body: string
  buttonBusy?: boolean
  buttonIcon?: NewZorviButtonProps['IconLeft']
  buttonLabel?: string
  buttonMode?: NewZorviButtonProps['mode']
  buttonOnPress?: () => void
  image?: ReactNode
  style?: StyleProp<ViewStyle>
  title?: string
  useCardContainer?: boolean
}

/** Placeholder for an empty list or section: explains its purpose and offers a first action. */
export function NewZeroStateCard({
  body,
  buttonBusy,
  buttonIcon,
  buttonLabel,
  buttonMode = 'outlined',
  buttonOnPress,
  image,
  style,
  title,
  useCardContainer = true,
}: NewZeroStateCardProps) {
  const align = image ? 'center' : 'left'
  const column = (
    <View style={[styles.column, style]}>
      {!!image && <View style={styles.image}>{image}</View>}
      {!!title && (
        <ZorviTypography align={align} color={NewPalette.grey[990]} variant="title2-semibold">
          {title}
        </ZorviTypography>
      )}
      <ZorviTypography align={align} color={NewPalette.grey[950]}>
        {body}
      </ZorviTypography>
      {!!buttonLabel && buttonOnPress && (
        <NewZorviButton
          IconLeft={buttonIcon}
          busy={buttonBusy}
          label={buttonLabel}
          mode={buttonMode}
          onPress={buttonOnPress}
          size="medium"
          width="100%"
        />
      )}
    </View>
  )
  return useCardContainer ? <ZorviCard>{column}</ZorviCard> : column
}

const styles = StyleSheet.create({
  column: {gap: StyleConstants.SPACING / 2, padding: StyleConstants.SPACING},
  image: {alignItems: 'center'},
})
