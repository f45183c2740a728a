import {type ReactNode, useContext, useDeferredValue, useEffect, useState} from 'react'
import {
  Platform,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  type ViewStyle,
} from 'react-native'
import {Modal} from 'react-native-paper'
import {useTranslation} from '@/translations/useTranslation'
import {FocusTrap} from '@/ui/focus/FocusTrap'
import {KeyboardAwareScrollView} from '@/ui/keyboard/keyboardViews'
import {minWindowHeight} from '@/ui/keyboard/minWindowHeight'
import {MaterialTheme} from '@/ui/look/MaterialTheme'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useMarkSheetOpen} from './layers/openOverlays'
import {useIsOverlayVisible} from './layers/screenInView'
import {useOpenCount} from './layers/useOpenCount'
import {OverlayPortal} from './OverlayPortal'
import {SnackbarStateContext} from './snackbar/SnackbarContext'
import {SnackbarController} from './snackbar/SnackbarController'
import {useCloseOnBack} from './useCloseOnBack'
import {useBackdropPress} from './useBackdropPress'

type ZorviModalProps = {
  accessibilityLabel?: string
  children?: ReactNode
  /** See `useIsOverlayVisible`. */
  closesWithScreen?: boolean
  /** Whether a tap outside the box closes it. */
  dismissable?: boolean
  /** Whether Escape and the hardware back button close it. Default: same as `dismissable`. */
  dismissableByKeys?: boolean
  fullScreen?: boolean
  onDismiss?: () => void
  /** Moves the box up to make room for the keyboard. In low windows, its content scrolls instead. */
  repositionForKeyboard?: boolean
  style?: StyleProp<ViewStyle>
  testID?: string
  visible: boolean
}

/** A centred box over a dimmed screen. */
export function ZorviModal({
  closesWithScreen = false,
  visible: isRequested,
  ...box
}: ZorviModalProps) {
  const visible = useIsOverlayVisible(isRequested, closesWithScreen)
  useMarkSheetOpen(visible)
  // If initially visible, the box opens after the screen has rendered.
  const [isReady, setIsReady] = useState(!visible)
  useEffect(() => {
    if (isReady) return undefined
    const timer = setTimeout(() => setIsReady(true), 100)
    return () => clearTimeout(timer)
  }, [isReady])
  const isShown = visible && isReady
  const hasSnackbars = useContext(SnackbarStateContext) !== null
  const openings = useOpenCount(isShown)
  return openings > 0 ? (
    <OverlayPortal key={openings}>
      <ModalBox {...box} visible={isShown} />
      {isShown && hasSnackbars && <SnackbarController />}
    </OverlayPortal>
  ) : null
}

function ModalBox({
  accessibilityLabel,
  children,
  dismissable = true,
  dismissableByKeys = dismissable,
  fullScreen = false,
  onDismiss,
  repositionForKeyboard = false,
  style,
  testID,
  visible,
}: Omit<ZorviModalProps, 'closesWithScreen'>) {
  const {t} = useTranslation()
  const {height, width} = useWindowDimensions()
  // Paper's Modal only animates if it was rendered closed before.
  const isOpen = useDeferredValue(visible, false) && visible
  const pressBackdrop = useBackdropPress(isOpen, onDismiss)
  const dismissByKey = dismissableByKeys ? onDismiss : undefined
  useCloseOnBack(isOpen, dismissByKey)
  return (
    <MaterialTheme>
      <Modal
        contentContainerStyle={[
          styles.box,
          fullScreen
            ? {borderRadius: 0, height, margin: 0, maxHeight: height, maxWidth: width, width}
            : {maxHeight: 0.9 * height, maxWidth: Math.min(500, 0.9 * width)},
          repositionForKeyboard &&
            Platform.OS !== 'web' &&
            height >= minWindowHeight &&
            styles.raised,
          style,
        ]}
        dismissable={dismissable}
        dismissableBackButton={dismissableByKeys}
        onDismiss={pressBackdrop}
        overlayAccessibilityLabel={t('shared:close')}
        testID={testID}
        theme={modalTheme}
        visible={isOpen}
      >
        <FocusTrap
          isOpen={isOpen}
          label={accessibilityLabel}
          onEscape={dismissByKey}
          style={fullScreen ? styles.filling : styles.content}
        >
          {repositionForKeyboard ? (
            <KeyboardAwareScrollView hasBottomBar style={styles.scrolling}>
              {children}
            </KeyboardAwareScrollView>
          ) : (
            children
          )}
        </FocusTrap>
      </Modal>
    </MaterialTheme>
  )
}

// On iOS, Paper's Material 3 box consists of two views. Only the inner one would get `maxWidth`.
const modalTheme = {isV3: Platform.OS !== 'ios'}

const styles = StyleSheet.create({
  box: {
    alignSelf: 'center',
    backgroundColor: NewPalette.bg,
    borderRadius: StyleConstants.ROUNDNESS,
    margin: StyleConstants.SPACING,
    zIndex: 1300,
  },
  filling: {flex: 1},
  raised: {bottom: 100},
  scrolling: {flexGrow: 0, flexShrink: 1},
  // Clips here, because clipping Paper's own box would remove its shadow.
  content: {borderRadius: StyleConstants.ROUNDNESS, flexShrink: 1, overflow: 'hidden'},
})
