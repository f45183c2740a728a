import {type ReactNode, use, useContext, useRef} from 'react'
import {
  type HostInstance,
  Keyboard,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useOpenSheetMark} from '../layers/openWindows'
import {ScreenInViewContext} from '../layers/screenInView'
import {useSendingWindow} from '../layers/sendingWindow'
import {useOpenings} from '../layers/useOpenings'
import {OverlayPortal} from '../OverlayPortal'
import {SnackbarStateContext} from '../snackbar/SnackbarContext'
import {SnackbarController} from '../snackbar/SnackbarController'
import {SnackbarProvider} from '../snackbar/SnackbarProvider'
import {useCloseOnBack} from '../useCloseOnBack'
import {BottomSheet} from './BottomSheet'

type ZorviContextualMenuProps = {
  /** What a screen reader calls the sheet. */
  accessibilityLabel?: string
  backdropTestID?: string
  children?: ReactNode
  contentStyle?: StyleProp<ViewStyle>
  /** Some callers name where the menu was opened; nothing reads it yet. */
  context?: string
  /** A floating card instead of a panel on the bottom edge. */
  detached?: boolean
  dismissable?: boolean
  /** For what belongs to no screen: it is seen above the windows of any. */
  isAboveWindows?: boolean
  /** Some callers ask for the sheet to come down with the keyboard; it always does. */
  keyboardBlurBehavior?: 'none' | 'restore'
  onDismiss?: () => void
  /** For a detached menu: false leaves its top corners square. */
  roundedCorners?: boolean
  style?: StyleProp<ViewStyle>
  visible: boolean
}

/** The app's bottom sheet. Its content exists only while it is visible. */
export function ZorviContextualMenu(props: ZorviContextualMenuProps) {
  const openings = useOpenings(props.visible)
  return openings > 0 && <OpenedMenu {...props} openings={openings} />
}

function OpenedMenu({
  accessibilityLabel,
  backdropTestID,
  children,
  contentStyle,
  detached = false,
  dismissable = true,
  isAboveWindows,
  onDismiss,
  openings,
  roundedCorners = true,
  style,
  visible: isWanted,
}: ZorviContextualMenuProps & {openings: number}) {
  const insets = useSafeAreaInsets()
  const panel = useRef<HostInstance>(null)
  const hasSnackbars = useContext(SnackbarStateContext) !== null
  // A pressed notification opens another screen, which the sheet would cover. What must not be left stays.
  const isInView = use(ScreenInViewContext)
  const sending = useSendingWindow(() => {
    Keyboard.dismiss()
    onDismiss?.()
  })
  const visible = isWanted && (isInView || !dismissable || sending.isSending)
  const dismiss = () => {
    if (dismissable) sending.dismiss()
  }
  useOpenSheetMark(visible)
  useCloseOnBack(visible, dismissable ? dismiss : undefined)

  return (
    <OverlayPortal isAboveWindows={isAboveWindows} key={openings}>
      <BottomSheet
        accessibilityLabel={accessibilityLabel}
        backdropTestID={backdropTestID}
        detached={detached}
        dismissable={dismissable}
        onDismiss={dismiss}
        style={style}
        visible={visible}
      >
        {visible && (
          <View
            ref={panel}
            style={[
              styles.panel,
              detached && [styles.detachedPanel, roundedCorners && styles.roundedTop],
            ]}
          >
            <SnackbarProvider sheet={panel}>
              <View
                style={[
                  styles.content,
                  // Without an edge to keep clear of, the caller's own padding holds.
                  !detached && insets.bottom > 0 && {paddingBottom: insets.bottom},
                  contentStyle,
                ]}
              >
                {sending.withForms(children)}
              </View>
            </SnackbarProvider>
          </View>
        )}
      </BottomSheet>
      {visible && hasSnackbars && <SnackbarController sheet={panel} />}
    </OverlayPortal>
  )
}

const styles = StyleSheet.create({
  // On a tablet the panel is wide, and its buttons would be as well.
  content: {
    alignSelf: 'center',
    flexGrow: 1,
    flexShrink: 1,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    width: '100%',
  },
  detachedPanel: {
    borderBottomLeftRadius: StyleConstants.ROUNDNESS,
    borderBottomRightRadius: StyleConstants.ROUNDNESS,
  },
  panel: {backgroundColor: NewPalette.bg, width: '100%'},
  roundedTop: {
    borderTopLeftRadius: StyleConstants.ROUNDNESS,
    borderTopRightRadius: StyleConstants.ROUNDNESS,
  },
})
