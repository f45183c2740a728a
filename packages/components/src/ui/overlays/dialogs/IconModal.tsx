import {type ComponentType, type ReactNode, useId} from 'react'
import {StyleSheet, View} from 'react-native'
import {Defs, LinearGradient, Stop} from 'react-native-svg'
import {NewZorviButton, type NewZorviButtonProps} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ZorviModal} from '../ZorviModal'

type IconModalProps = {
  Icon: ComponentType<{children?: ReactNode; color?: string; size?: number}>
  /** The actions don't close the box themselves. */
  actions: readonly (NewZorviButtonProps & {key: string})[]
  body: string
  dismissible?: boolean
  onDismiss: () => void
  title: string
  visible: boolean
}

/** A dialog with an icon that explains a problem and offers actions. */
export function IconModal({
  Icon,
  actions,
  body,
  dismissible = true,
  onDismiss,
  title,
  visible,
}: IconModalProps) {
  const gradientId = useId()
  return (
    <ZorviModal
      accessibilityLabel={title}
      dismissable={dismissible}
      onDismiss={onDismiss}
      style={styles.box}
      visible={visible}
    >
      <View style={styles.content}>
        <Icon color={`url(#${gradientId})`} size={40}>
          <Defs>
            <LinearGradient
              gradientUnits="userSpaceOnUse"
              id={gradientId}
              x1={0}
              x2={24}
              y1={0}
              y2={24}
            >
              <Stop offset={0} stopColor={NewPalette.secondary.base} />
              <Stop offset={1} stopColor={NewPalette.primary.base} />
            </LinearGradient>
          </Defs>
        </Icon>
        <ZorviTypography align="center" role="heading" variant="title2-semibold">
          {title}
        </ZorviTypography>
        <ZorviTypography align="center" color={NewPalette.grey[950]}>
          {body}
        </ZorviTypography>
        {actions.map(({key, ...action}) => (
          <NewZorviButton key={key} size="large" width="100%" {...action} />
        ))}
      </View>
    </ZorviModal>
  )
}

const styles = StyleSheet.create({
  box: {maxWidth: 400},
  content: {
    alignItems: 'center',
    gap: StyleConstants.SPACING,
    padding: StyleConstants.SPACING * 1.5,
  },
})
