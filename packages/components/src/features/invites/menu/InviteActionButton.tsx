import {StyleSheet} from 'react-native'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type InviteActionButtonProps = {
  Icon: ButtonIcon
  backgroundColor?: string
  busy?: boolean
  iconColor?: string
  label: string
  onPress: () => void
  testID?: string
}

/** A button for one invite channel, such as copying the link. */
export function InviteActionButton({
  Icon,
  backgroundColor = NewPalette.bg,
  busy = false,
  iconColor = NewPalette.fg,
  label,
  onPress,
  testID,
}: InviteActionButtonProps) {
  return (
    <ZorviCard
      accessibilityLabel={label}
      aria-busy={busy}
      disabled={busy}
      onPress={onPress}
      style={[styles.button, {backgroundColor}]}
      testID={testID}
    >
      {busy ? (
        <Spinner color={iconColor} />
      ) : (
        <>
          <Icon color={iconColor} size={24} />
          <ZorviTypography
            color={iconColor}
            maxFontSizeMultiplier={1.2}
            numberOfLines={1}
            variant="body2-regular"
          >
            {label}
          </ZorviTypography>
        </>
      )}
    </ZorviCard>
  )
}

const styles = StyleSheet.create({
  button: {
    alignItems: 'center',
    aspectRatio: 1,
    flex: 1,
    gap: 8,
    justifyContent: 'center',
  },
})
