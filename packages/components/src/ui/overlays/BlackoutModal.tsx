import {type ReactNode, useContext, useEffect, useEffectEvent, useState} from 'react'
import {
  Animated,
  Keyboard,
  Platform,
  Pressable,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  type ViewStyle,
} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {FocusTrap} from '@/ui/focus/FocusTrap'
import {Motion} from '@/ui/look/Motion'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useMarkSheetOpen} from './layers/openOverlays'
import {useIsOverlayVisible} from './layers/screenInView'
import {OverlayPortal} from './OverlayPortal'
import {SnackbarStateContext} from './snackbar/SnackbarContext'
import {SnackbarController} from './snackbar/SnackbarController'
import {useCloseOnBack} from './useCloseOnBack'

type BlackoutModalProps = {
  accessibilityLabel?: string
  children?: ReactNode
  /** False: a tap outside the content's own buttons closes it. */
  dismissable?: boolean
  /** Called after the closing animation. */
  onClosed?: () => void
  onDismiss: () => void
  style?: StyleProp<ViewStyle>
  visible: boolean
}

const animationDuration = 300

/** A full-screen overlay that opens as a growing black circle. */
export function BlackoutModal({onClosed, visible: isRequested, ...circle}: BlackoutModalProps) {
  const visible = useIsOverlayVisible(isRequested, true)
  const hasSnackbars = useContext(SnackbarStateContext) !== null
  const [isMounted, setIsMounted] = useState(false)
  if (visible && !isMounted) setIsMounted(true)
  // Its buttons open another screen while it closes, which would close an overlay that opens now.
  useMarkSheetOpen(isMounted)
  const handleClosed = () => {
    setIsMounted(false)
    onClosed?.()
  }
  return isMounted ? (
    <OverlayPortal>
      <Circle {...circle} onClosed={handleClosed} visible={visible} />
      {visible && hasSnackbars && <SnackbarController />}
    </OverlayPortal>
  ) : null
}

function Circle({
  accessibilityLabel,
  children,
  dismissable = true,
  onClosed,
  onDismiss,
  style,
  visible,
}: BlackoutModalProps & {onClosed: () => void}) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const {height, width} = useWindowDimensions()
  const [scale] = useState(() => new Animated.Value(0))
  const radius = Math.hypot(height, width) / 2
  useCloseOnBack(visible, onDismiss)

  const handleClosed = useEffectEvent(onClosed)
  useEffect(() => {
    if (visible) Keyboard.dismiss()
    const scaling = Motion.timing(scale, {
      duration: ANIMATIONS_DISABLED ? 0 : animationDuration,
      toValue: visible ? 1 : 0,
      useNativeDriver: Platform.OS !== 'web',
    })
    scaling.start(({finished}) => {
      if (finished && !visible) handleClosed()
    })
    return () => scaling.stop()
  }, [ANIMATIONS_DISABLED, scale, visible])

  return (
    <Animated.View
      style={[
        styles.circle,
        {
          borderRadius: radius,
          height: 2 * radius,
          left: width / 2 - radius,
          top: height / 2 - radius,
          transform: [{scale}],
          width: 2 * radius,
        },
        style,
      ]}
    >
      <FocusTrap
        isOpen={visible}
        label={accessibilityLabel}
        onEscape={onDismiss}
        style={{height, width}}
      >
        {dismissable ? (
          children
        ) : (
          <Pressable accessible={false} onPress={onDismiss} style={styles.content} tabIndex={-1}>
            {children}
          </Pressable>
        )}
      </FocusTrap>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  circle: {...ViewStyles.Centered, backgroundColor: '#000', flex: 0, position: 'absolute'},
  content: ViewStyles.Centered,
})
