import {type ReactNode, useEffect, useState} from 'react'
import {
  Animated,
  Platform,
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useTranslation} from '@/translations/useTranslation'
import {usePress} from '@/ui/buttons/usePress'
import {FocusTrap} from '@/ui/focus/FocusTrap'
import {preventFocusLoss} from '@/ui/inputs/preventFocusLoss'
import {KeyboardAvoidingView} from '@/ui/keyboard/keyboardViews'
import {Motion} from '@/ui/look/Motion'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useBackdropPress} from '../useBackdropPress'
import {useCloseOnBack} from '../useCloseOnBack'
import {sheetHandleColor, backdropColor} from '../overlayColors'
import {useSheetDrag} from './useSheetDrag'

type BottomSheetProps = {
  accessibilityLabel?: string
  backdropTestID?: string
  children: ReactNode
  detached: boolean
  dismissable: boolean
  /** Called when the user wants to close the sheet, which stays open until `visible` is false. */
  onDismiss: () => void
  style?: StyleProp<ViewStyle>
  visible: boolean
}

/** The native animation driver doesn't exist on the web. */
const useNativeDriver = Platform.OS !== 'web'

/** Animates from 0 to 1 and back. `isMounted` stays true until the closing animation has finished. */
const useOpenAnimation = (visible: boolean) => {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const [progress] = useState(() => new Animated.Value(0))
  const [isMounted, setIsMounted] = useState(visible)
  if (visible && !isMounted) setIsMounted(true)

  useEffect(() => {
    const animation = Motion.timing(progress, {
      duration: ANIMATIONS_DISABLED ? 0 : StyleConstants.TIMING,
      toValue: visible ? 1 : 0,
      useNativeDriver,
    })
    animation.start(({finished}) => {
      if (finished && !visible) setIsMounted(false)
    })
    return () => animation.stop()
  }, [ANIMATIONS_DISABLED, progress, visible])
  return {isMounted, progress}
}

/**
 * A panel at the bottom edge over a dimmed screen. It has the height of its content, scrolls if the content
 * is higher than the screen, and moves up with the keyboard.
 */
export function BottomSheet({
  accessibilityLabel,
  backdropTestID,
  children,
  detached,
  dismissable,
  onDismiss,
  style,
  visible,
}: BottomSheetProps) {
  const insets = useSafeAreaInsets()
  const {height: windowHeight} = useWindowDimensions()
  const {isMounted, progress} = useOpenAnimation(visible)
  const [height, setHeight] = useState(0)
  const pressBackdrop = usePress(useBackdropPress(visible, onDismiss))
  useCloseOnBack(visible, dismissable ? onDismiss : undefined)

  if (!isMounted) return null
  const offset = progress.interpolate({
    inputRange: [0, 1],
    outputRange: [height || windowHeight, 0],
  })
  return (
    <View style={StyleSheet.absoluteFill}>
      <Animated.View style={[styles.backdrop, {opacity: progress}]}>
        <Pressable
          accessible={false}
          onPress={dismissable ? pressBackdrop : undefined}
          style={StyleSheet.absoluteFill}
          tabIndex={-1}
        >
          <View style={styles.backdropMarker} testID={backdropTestID} />
        </Pressable>
      </Animated.View>
      {visible && (
        <KeyboardAvoidingView
          behavior="padding"
          style={[styles.screen, {paddingTop: insets.top + StyleConstants.SPACING}]}
        >
          <Animated.View
            onLayout={({nativeEvent}) => setHeight(nativeEvent.layout.height)}
            style={[
              styles.sheet,
              detached && [styles.detached, {marginBottom: insets.bottom + StyleConstants.SPACING}],
              {transform: [{translateY: offset}]},
              style,
            ]}
          >
            <Panel
              accessibilityLabel={accessibilityLabel}
              dismissable={dismissable}
              onDismiss={onDismiss}
            >
              {children}
            </Panel>
          </Animated.View>
        </KeyboardAvoidingView>
      )}
    </View>
  )
}

type PanelProps = Pick<
  BottomSheetProps,
  'accessibilityLabel' | 'children' | 'dismissable' | 'onDismiss'
>

function Panel({accessibilityLabel, children, dismissable, onDismiss}: PanelProps) {
  const {t} = useTranslation()
  const {content, distance, handle, wasDragged} = useSheetDrag(onDismiss)
  return (
    <Animated.View
      {...(dismissable && content)}
      style={[styles.shrinking, {transform: [{translateY: distance}]}]}
    >
      <FocusTrap
        label={accessibilityLabel}
        onEscape={dismissable ? onDismiss : undefined}
        style={styles.shrinking}
      >
        {dismissable && (
          // Without it, dragging with a mouse would move the focus or select text.
          <View {...handle} {...preventFocusLoss} hitSlop={handleHitSlop}>
            <Pressable
              accessibilityLabel={t('shared:close')}
              onPress={() => {
                if (!wasDragged()) onDismiss()
              }}
              role="button"
              style={[styles.handle, draggable]}
            >
              <View style={styles.handleBar} />
            </Pressable>
          </View>
        )}
        <ScrollView
          alwaysBounceVertical={false}
          contentContainerStyle={styles.content}
          keyboardShouldPersistTaps="handled"
          style={styles.scrolling}
        >
          {children}
        </ScrollView>
      </FocusTrap>
    </Animated.View>
  )
}

/** Enlarges the handle's touch area. */
const handleHitSlop = {bottom: 8, top: 24}
const draggable: object | undefined = Platform.select({web: {cursor: 'grab', touchAction: 'none'}})

const styles = StyleSheet.create({
  backdrop: {...StyleSheet.absoluteFill, backgroundColor: backdropColor},
  backdropMarker: {height: 50, top: 100, width: 50},
  content: {alignItems: 'center'},
  detached: {paddingHorizontal: StyleConstants.SPACING},
  handle: {
    alignItems: 'center',
    height: StyleConstants.SPACING,
    justifyContent: 'center',
  },
  handleBar: {
    backgroundColor: sheetHandleColor,
    borderRadius: StyleConstants.ROUNDNESS,
    height: 4,
    width: 40,
  },
  screen: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'flex-end',
    pointerEvents: 'box-none',
  },
  scrolling: {flexGrow: 0, flexShrink: 1, width: '100%'},
  sheet: {flexShrink: 1, width: '100%'},
  shrinking: {flexShrink: 1},
})
