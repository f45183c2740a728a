import {type ReactNode, useContext, useRef} from 'react'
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
import {useMarkSheetOpen} from '../layers/openOverlays'
import {useIsOverlayVisible} from '../layers/screenInView'
import {useSendingOverlay} from '../layers/sendingOverlay'
import {useOpenCount} from '../layers/useOpenCount'
import {OverlayPortal} from '../OverlayPortal'
import {SnackbarStateContext} from '../snackbar/SnackbarContext'
import {SnackbarController} from '../snackbar/SnackbarController'
import {SnackbarProvider} from '../snackbar/SnackbarProvider'
import {BottomSheet} from './BottomSheet'

type ZorviContextualMenuProps = {
  /** The sheet's accessible name. */
  accessibilityLabel?: string
  backdropTestID?: string
  children?: ReactNode
  /** See `useIsOverlayVisible`. Default: same as `dismissable`. */
  closesWithScreen?: boolean
  contentStyle?: StyleProp<ViewStyle>
  /** Where the menu is opened; currently unused. */
  context?: string
  /** A floating card instead of a panel at the bottom edge. */
  detached?: boolean
  dismissable?: boolean
  /** Has no effect: the sheet always moves down with the keyboard. */
  keyboardBlurBehavior?: 'none' | 'restore'
  onDismiss?: () => void
  /** Only for `detached`. False: square top corners. */
  roundedCorners?: boolean
  style?: StyleProp<ViewStyle>
  visible: boolean
}

/** A bottom sheet. Its content is only mounted while it is visible. */
export function ZorviContextualMenu(props: ZorviContextualMenuProps) {
  const openings = useOpenCount(props.visible)
  return openings > 0 && <OpenedMenu {...props} openings={openings} />
}

function OpenedMenu({
  accessibilityLabel,
  backdropTestID,
  children,
  contentStyle,
  detached = false,
  dismissable = true,
  closesWithScreen = dismissable,
  onDismiss,
  openings,
  roundedCorners = true,
  style,
  visible: isRequested,
}: ZorviContextualMenuProps & {openings: number}) {
  const insets = useSafeAreaInsets()
  const panel = useRef<HostInstance>(null)
  const hasSnackbars = useContext(SnackbarStateContext) !== null
  const sending = useSendingOverlay(() => {
    Keyboard.dismiss()
    onDismiss?.()
  })
  const visible = useIsOverlayVisible(isRequested, closesWithScreen && !sending.isSending)
  const dismiss = () => {
    if (dismissable) sending.dismiss()
  }
  useMarkSheetOpen(visible)

  return (
    <OverlayPortal key={openings}>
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
                  // Without a bottom safe area, the caller's padding applies.
                  !detached && insets.bottom > 0 && {paddingBottom: insets.bottom},
                  contentStyle,
                ]}
              >
                {sending.wrapContent(children)}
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
  // Keeps buttons from being as wide as the panel on tablets.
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
