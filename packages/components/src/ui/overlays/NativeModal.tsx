import {Fragment, memo, type ReactNode, useContext, useEffect, useState} from 'react'
import {
  DeviceEventEmitter,
  Modal,
  type ModalProps,
  Platform,
  StatusBar,
  StyleSheet,
  View,
} from 'react-native'
import {GestureHandlerRootView} from 'react-native-gesture-handler'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider, useSafeAreaInsets} from 'react-native-safe-area-context'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useTranslation} from '@/translations/useTranslation'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {FocusTrap} from '@/ui/focus/FocusTrap'
import {ModalArea} from '@/ui/keyboard/ModalArea'
import {SideInsets} from '@/ui/layout/SideInsets'
import {updateWindowSize} from '@/ui/layout/updateWindowSize'
import {Motion} from '@/ui/look/Motion'
import {isDarkPalette, NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTheme} from '@/ui/look/theme'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {CoverableContent} from './layers/CoverableContent'
import {useMarkOverlayOpen} from './layers/openOverlays'
import {ResetListContext} from './layers/ResetListContext'
import {ScreenInViewContext, useIsOverlayVisible} from './layers/screenInView'
import {useSendingOverlay} from './layers/sendingOverlay'
import {useOpenCount} from './layers/useOpenCount'
import {useModalQueue} from './layers/useModalQueue'
import {useCloseModals, ModalContext} from './layers/modalContext'
import {ModalLayer} from './layers/modalLayers'
import {useSnackbarDispatch} from './snackbar/SnackbarContext'
import {SnackbarController} from './snackbar/SnackbarController'
import {useCloseOnBack} from './useCloseOnBack'
import {FullScreenToastContextProvider} from './useFullScreenToast'

type HeaderProps = {
  backgroundColor?: string
  closeButton?: boolean
  closeButtonColor?: string
  closeButtonTestID?: string
  headerTestID?: string
  /** A line below the header. Default: only with a title. */
  horizontalSeparator?: boolean
  subText?: string
  title?: string
  titleColor?: string
}

export type NativeModalProps = HeaderProps & {
  animationType?: ModalProps['animationType']
  children?: ReactNode
  /** See `useIsOverlayVisible`. */
  closesWithScreen?: boolean
  /** `onDismiss` may keep the modal open, so iOS must not close it by a swipe. */
  confirmsDismissal?: boolean
  /** False: neither a swipe nor the back button closes the modal. */
  dismissable?: boolean
  /** In landscape, the content extends into the side insets. */
  isFullBleed?: boolean
  onDismiss?: () => void
  presentationStyle?: ModalProps['presentationStyle']
  visible: boolean
}

/** A React Native Modal with an optional header, by default as a page sheet. */
export function NativeModal({
  animationType = 'slide',
  children,
  closesWithScreen = false,
  confirmsDismissal = false,
  dismissable = true,
  isFullBleed = false,
  onDismiss,
  presentationStyle = 'pageSheet',
  visible: isRequested,
  ...header
}: NativeModalProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const {t} = useTranslation()
  const dispatchSnackbar = useSnackbarDispatch()
  const isInView = useContext(ScreenInViewContext)
  const visible = useIsOverlayVisible(isRequested, closesWithScreen)
  // Android hides modals together with their screen.
  const isHidden = !isInView && Platform.OS === 'android'
  const isInFront = visible && !isHidden
  const closeNow = () => {
    dispatchSnackbar({type: 'clear'})
    onDismiss?.()
  }
  const {dismiss, isSending, wrapContent} = useSendingOverlay(closeNow)
  const requestDismiss = () => {
    if (dismissable) dismiss()
  }
  useMarkOverlayOpen(visible, isInFront)
  useCloseOnBack(visible, dismissable ? dismiss : undefined)
  useEffect(() => {
    if (visible) dispatchSnackbar({type: 'clear'})
  }, [dispatchSnackbar, visible])
  const coversOtherScreen = isInFront && !isInView
  useEffect(() => {
    if (!coversOtherScreen) return
    dispatchSnackbar({payload: {text: t('shared:openedBehind')}, type: 'show'})
  }, [coversOtherScreen, dispatchSnackbar, t])
  const closeParentModals = useCloseModals()
  const close = () => {
    closeNow()
    closeParentModals()
  }
  const [hasOpened, setHasOpened] = useState(false)
  if (hasOpened && !visible) setHasOpened(false)
  const openings = useOpenCount(visible)
  const nativeModal = useModalQueue(visible)
  if (openings === 0 || !nativeModal.isMounted) return null

  const {backgroundColor = NewPalette.bg, closeButton = false, title = ''} = header
  const headerElement = (closeButton || title !== '') && (
    <ModalHeader {...header} onClose={dismiss} />
  )
  // Only iOS has the gesture. Android shows a hidden modal again when one of its properties changes.
  const allowsSwipe = Platform.OS === 'ios' && dismissable && !confirmsDismissal && !isSending
  const hasNoAnimation = ANIMATIONS_DISABLED || Motion.isReduced() || nativeModal.skipsAnimation
  const Frame = isFullBleed ? Fragment : SideInsets
  return (
    <Modal
      allowSwipeDismissal={allowsSwipe}
      animationType={hasNoAnimation ? 'none' : animationType}
      onDismiss={nativeModal.onDismissed}
      onRequestClose={
        Platform.OS === 'android'
          ? emitBackPress
          : () => {
              if (allowsSwipe) nativeModal.onSwiped?.()
              requestDismiss()
            }
      }
      onShow={() => {
        setHasOpened(true)
        nativeModal.onShown?.()
      }}
      presentationStyle={presentationStyle}
      supportedOrientations={allOrientations}
      visible={nativeModal.isNativeVisible}
    >
      {/*
         iOS ignores a style that was set before the modal opened, and keeps the status bar of the screen
         below it.
      */}
      {Platform.OS === 'ios' && hasOpened && presentationStyle === 'fullScreen' && (
        <StatusBar
          barStyle={
            isDarkPalette || backgroundColor === NewPalette.black ? 'light-content' : 'dark-content'
          }
        />
      )}
      <GestureHandlerRootView
        // While a full-screen modal is open, iOS doesn't lay out the screen below it. Until then, the modal may
        // have another size.
        onLayout={hasOpened && presentationStyle === 'fullScreen' ? updateWindowSize : undefined}
        style={styles.window}
      >
        <SafeAreaProvider>
          <FocusTrap
            isOpen={visible}
            isModal
            label={title || undefined}
            onEscape={requestDismiss}
            style={styles.window}
          >
            {/* Where the modal stays in front of another screen, its sheets must open. */}
            <ScreenInViewContext value={!isHidden}>
              <ResetListContext>
                <PaperProvider theme={ZorviTheme}>
                  {isInFront && <ModalLayer />}
                  <FullScreenToastContextProvider>
                    <CoverableContent style={[styles.window, {backgroundColor}]}>
                      <Frame>
                        {headerElement}
                        <ModalArea style={[styles.window, title !== '' && styles.column]}>
                          <ModalContext value={{close, hasOpened}}>
                            {wrapContent(
                              <Content
                                isClosing={!visible || !nativeModal.isNativeVisible}
                                opening={openings}
                              >
                                {nativeModal.wrapContent(children)}
                              </Content>,
                            )}
                          </ModalContext>
                        </ModalArea>
                      </Frame>
                    </CoverableContent>
                  </FullScreenToastContextProvider>
                </PaperProvider>
              </ResetListContext>
            </ScreenInViewContext>
            {!isHidden && <SnackbarController isInModal />}
          </FocusTrap>
        </SafeAreaProvider>
      </GestureHandlerRootView>
    </Modal>
  )
}

type ContentProps = {children: ReactNode; isClosing: boolean; opening: number}

/** Freezes the content during the closing animation: its data may already be cleared. */
const Content = memo(
  ({children, opening}: ContentProps) => <Fragment key={opening}>{children}</Fragment>,
  (_, {isClosing}) => isClosing,
)

/** Same as for the app. By default, React Native's Modal forces portrait on iOS. */
const allOrientations = ['portrait', 'portrait-upside-down', 'landscape'] as const

/**
 * While a Modal is open, Android only notifies the Modal of the back button. Emitting the event lets a sheet
 * inside it close first.
 */
const emitBackPress = () => DeviceEventEmitter.emit('hardwareBackPress')

function ModalHeader({
  backgroundColor = NewPalette.bg,
  closeButton = false,
  closeButtonColor,
  closeButtonTestID,
  headerTestID,
  horizontalSeparator,
  onClose,
  subText,
  title = '',
  titleColor = NewPalette.fg,
}: HeaderProps & {onClose: () => void}) {
  const insets = useSafeAreaInsets()
  const hasTitle = title !== ''
  return (
    <View
      style={[
        styles.header,
        {paddingTop: StyleConstants.SPACING + insets.top},
        hasTitle ? {backgroundColor: backgroundColor || undefined} : styles.floatingHeader,
        (horizontalSeparator ?? hasTitle) && styles.separator,
      ]}
      testID={headerTestID}
    >
      <View style={[styles.headerRow, hasTitle && styles.column]}>
        <View style={styles.titles}>
          {hasTitle && (
            <ZorviTypography
              color={titleColor}
              numberOfLines={1}
              role="heading"
              style={styles.title}
              variant="title1-semibold"
            >
              {title}
            </ZorviTypography>
          )}
          {!!subText && (
            <ZorviTypography color={titleColor} numberOfLines={1}>
              {subText}
            </ZorviTypography>
          )}
        </View>
        {closeButton && (
          <CloseButton
            backgroundColor={backgroundColor || 'none'}
            color={closeButtonColor}
            onPress={onClose}
            style={styles.closeButton}
            testID={closeButtonTestID}
          />
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  closeButton: {paddingLeft: 8},
  // Same width as a page's column on tablets.
  column: {alignSelf: 'center', maxWidth: StyleConstants.BREAKPOINT_XS, width: '100%'},
  // Rendered before the content for the focus order, but shown above it.
  floatingHeader: {
    left: 0,
    pointerEvents: 'box-none',
    position: 'absolute',
    right: 0,
    top: 0,
    zIndex: 1,
  },
  header: {paddingBottom: 8},
  headerRow: {
    ...ViewStyles.Row,
    justifyContent: 'flex-start',
    paddingHorizontal: 8,
    pointerEvents: 'box-none',
  },
  separator: {borderBottomColor: NewPalette.grey[100], borderBottomWidth: 1},
  title: {textTransform: 'capitalize'},
  titles: {flex: 1, paddingLeft: 8, pointerEvents: 'none'},
  window: {flex: 1},
})
