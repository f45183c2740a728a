import {type ReactNode, useEffect, useState} from 'react'
import {
  Animated,
  FlatList,
  PanResponder,
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  TextInput,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useZorviConfig} from '../../config/ZorviConfigContext'
import {StyleConstants} from '../look/styleConstants'
import {useTranslation} from '../translations/useTranslation'
import {EnclosedFocus} from './EnclosedFocus'
import {useTapBeside} from './useTapBeside'
import {sheetHandleColor, veilColor} from './veil'

export type BottomSheetProps = {
  accessibilityLabel?: string
  backdropTestID?: string
  children: ReactNode
  detached: boolean
  dismissable: boolean
  keyboardBlurBehavior: 'none' | 'restore'
  /** The user asked to close; the sheet stays until `visible` says otherwise. */
  onDismiss: () => void
  style?: StyleProp<ViewStyle>
  visible: boolean
}

type SheetKeyboard = {claim: (input: number) => void; release: (input: number) => void}

/** A browser keeps the focused field in view by itself. */
export const useBottomSheetKeyboard = (): SheetKeyboard | null => null

export {
  FlatList as BottomSheetFlatList,
  ScrollView as BottomSheetScrollView,
  TextInput as BottomSheetTextInput,
}

/** A panel at the bottom edge over a dimmed screen, as high as its content. */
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
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const insets = useSafeAreaInsets()
  const {height: windowHeight} = useWindowDimensions()
  const [openness] = useState(() => new Animated.Value(0))
  const [isPresent, setIsPresent] = useState(visible)
  if (visible && !isPresent) setIsPresent(true)
  const tapBeside = useTapBeside(visible, onDismiss)

  useEffect(() => {
    const animation = Animated.timing(openness, {
      duration: ANIMATIONS_DISABLED ? 0 : StyleConstants.TIMING,
      toValue: visible ? 1 : 0,
      useNativeDriver: false,
    })
    animation.start(({finished}) => {
      if (finished && !visible) setIsPresent(false)
    })
    return () => animation.stop()
  }, [ANIMATIONS_DISABLED, openness, visible])

  if (!isPresent) return null
  const bottomGap = detached ? insets.bottom + StyleConstants.SPACING : 0
  return (
    <View style={styles.screen}>
      <Animated.View style={[styles.backdrop, {opacity: openness}]}>
        <Pressable
          accessible={false}
          onPress={dismissable ? tapBeside : undefined}
          style={StyleSheet.absoluteFill}
          tabIndex={-1}
        >
          <View style={styles.backdropMarker} testID={backdropTestID} />
        </Pressable>
      </Animated.View>
      {visible && (
        <Animated.View
          style={[
            styles.sheet,
            detached && styles.detached,
            {
              marginBottom: bottomGap,
              maxHeight: windowHeight - insets.top - StyleConstants.SPACING - bottomGap,
              transform: [
                {
                  translateY: openness.interpolate({
                    inputRange: [0, 1],
                    outputRange: ['100%', '0%'],
                  }),
                },
              ],
            },
            style,
          ]}
        >
          <DraggableSheet
            accessibilityLabel={accessibilityLabel}
            dismissable={dismissable}
            onDismiss={onDismiss}
          >
            {children}
          </DraggableSheet>
        </Animated.View>
      )}
    </View>
  )
}

type DraggableSheetProps = Pick<
  BottomSheetProps,
  'accessibilityLabel' | 'children' | 'dismissable' | 'onDismiss'
>

function DraggableSheet({
  accessibilityLabel,
  children,
  dismissable,
  onDismiss,
}: DraggableSheetProps) {
  const [distance] = useState(() => new Animated.Value(0))
  return (
    <Animated.View style={[styles.shrinking, {transform: [{translateY: distance}]}]}>
      <EnclosedFocus
        label={accessibilityLabel}
        onEscape={dismissable ? onDismiss : undefined}
        style={styles.shrinking}
      >
        {dismissable && <Handle distance={distance} onDismiss={onDismiss} />}
        <View style={[styles.content, scrollingWhenTooHigh]}>{children}</View>
      </EnclosedFocus>
    </Animated.View>
  )
}

const closingDistance = 80
const closingSpeed = 0.5

const createDrag = (distance: Animated.Value, onDismiss: () => void) => {
  // A drag ends with a click on the handle, which must not close what was pulled only a little.
  let isDragged = false
  const moveBack = () =>
    Animated.spring(distance, {bounciness: 0, toValue: 0, useNativeDriver: false}).start()
  const {panHandlers} = PanResponder.create({
    onPanResponderMove: (_event, {dy}) => {
      isDragged ||= Math.abs(dy) > 3
      if (isDragged) distance.setValue(Math.max(0, dy))
    },
    onPanResponderRelease: (_event, {dy, vy}) => {
      moveBack()
      if (dy > closingDistance || (dy > 0 && vy > closingSpeed)) onDismiss()
    },
    onPanResponderTerminate: moveBack,
    // At once: a quick mouse has left the handle before its first move is heard.
    onStartShouldSetPanResponderCapture: () => {
      isDragged = false
      return true
    },
  })
  const handlePress = () => {
    if (!isDragged) onDismiss()
  }
  return {handlePress, panHandlers}
}

function Handle({distance, onDismiss}: {distance: Animated.Value; onDismiss: () => void}) {
  const {t} = useTranslation()
  const {handlePress, panHandlers} = createDrag(distance, onDismiss)
  return (
    <View {...panHandlers} {...withoutFocus}>
      <Pressable
        accessibilityLabel={t('shared:close')}
        onPress={handlePress}
        role="button"
        style={[styles.handle, draggable]}
      >
        <View style={styles.handleBar} />
      </Pressable>
    </View>
  )
}

const draggable: object = {cursor: 'grab', touchAction: 'none'}
// A drag would end where a mouse moves the focus or selects the text that it passes.
const withoutFocus: object = {
  onMouseDown: (event: {preventDefault: () => void}) => event.preventDefault(),
}
const scrollingWhenTooHigh: object = {overflowY: 'auto'}

const styles = StyleSheet.create({
  backdrop: {...StyleSheet.absoluteFill, backgroundColor: veilColor},
  backdropMarker: {height: 50, top: 100, width: 50},
  content: {alignItems: 'center', flexShrink: 1},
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
  screen: {...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'flex-end'},
  sheet: {width: '100%'},
  shrinking: {flexShrink: 1},
})
