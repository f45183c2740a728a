import SheetLibrary, {
  BottomSheetBackdrop,
  type BottomSheetBackdropProps,
  BottomSheetFlatList,
  BottomSheetScrollView,
  BottomSheetTextInput as LibraryTextInput,
  useBottomSheetInternal,
} from '@gorhom/bottom-sheet'
import {
  type ComponentType,
  createContext,
  type ReactNode,
  type Ref,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react'
import {
  Pressable,
  type StyleProp,
  StyleSheet,
  type TextInputInstance,
  type TextInputProps,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {StyleConstants} from '../look/styleConstants'
import {useTranslation} from '../translations/useTranslation'
import {EnclosedFocus} from './EnclosedFocus'
import {useTapBeside} from './useTapBeside'
import {sheetHandleColor} from './veil'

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

/** Inside a sheet: says which field the keyboard belongs to, so that the sheet makes room. */
export const useBottomSheetKeyboard = (): SheetKeyboard | null => {
  const sheet = useBottomSheetInternal(true)
  if (!sheet) return null
  const {animatedKeyboardState} = sheet
  return {
    claim: input => animatedKeyboardState.set(state => ({...state, target: input})),
    release: input => {
      // The next field of the sheet may have claimed the keyboard already.
      if (animatedKeyboardState.get().target !== input) return
      animatedKeyboardState.set(state => ({...state, target: undefined}))
    },
  }
}

export {BottomSheetFlatList, BottomSheetScrollView}

// The library's type of the reference is one that React Native no longer has.
export const BottomSheetTextInput = LibraryTextInput as ComponentType<
  TextInputProps & {ref?: Ref<TextInputInstance>}
>

const handleHeight = StyleConstants.SPACING

/** A panel at the bottom edge over a dimmed screen, as high as its content. */
export function BottomSheet(props: BottomSheetProps) {
  const {visible} = props
  const [wasVisible, setWasVisible] = useState(false)
  const [isPresent, setIsPresent] = useState(false)
  const [openings, setOpenings] = useState(0)
  if (visible !== wasVisible) {
    setWasVisible(visible)
    if (visible) {
      setIsPresent(true)
      setOpenings(openings + 1)
    }
  }
  // The library ignores a request to open that comes before it has measured the screen; it never
  // misses the opening with which it is mounted.
  return isPresent ? (
    <MountedSheet {...props} key={openings} onClosed={() => setIsPresent(false)} />
  ) : null
}

function MountedSheet({
  accessibilityLabel,
  backdropTestID,
  children,
  detached,
  dismissable,
  keyboardBlurBehavior,
  onClosed,
  onDismiss,
  style,
  visible,
}: BottomSheetProps & {onClosed: () => void}) {
  const sheet = useRef<SheetLibrary>(null)
  const insets = useSafeAreaInsets()
  const {height: windowHeight} = useWindowDimensions()
  const [contentHeight, setContentHeight] = useState(0)
  const hasHandle = visible && dismissable

  useEffect(() => {
    if (!visible) sheet.current?.close()
  }, [visible])

  const handleMove = (from: number, to: number) => {
    if (visible && dismissable && from >= 0 && to === -1) onDismiss()
  }
  const handleClosed = () => {
    // Whoever placed the sheet may have kept it open.
    if (visible) sheet.current?.snapToIndex(0)
    else onClosed()
  }

  return (
    <SheetBackdropContext value={{backdropTestID, dismissable, onDismiss, visible}}>
      <SheetLibrary
        accessible={false}
        android_keyboardInputMode="adjustPan"
        backdropComponent={SheetBackdrop}
        backgroundComponent={null}
        bottomInset={detached ? insets.bottom + StyleConstants.SPACING : 0}
        detached={detached}
        enableDynamicSizing={false}
        enableOverDrag={false}
        enablePanDownToClose={dismissable}
        handleComponent={hasHandle ? SheetHandle : null}
        index={0}
        keyboardBehavior="interactive"
        keyboardBlurBehavior={keyboardBlurBehavior}
        onAnimate={handleMove}
        onClose={handleClosed}
        ref={sheet}
        // The library's own measuring leaves some sheets closed; the height is measured here.
        snapPoints={[Math.max(1, contentHeight + (hasHandle ? handleHeight : 0))]}
        style={[detached && styles.detached, style]}
        topInset={insets.top}
      >
        {visible ? (
          <EnclosedFocus label={accessibilityLabel} onEscape={dismissable ? onDismiss : undefined}>
            <View
              onLayout={({nativeEvent}) => setContentHeight(nativeEvent.layout.height)}
              style={[styles.content, {maxHeight: windowHeight - insets.top - 2 * handleHeight}]}
            >
              {children}
            </View>
          </EnclosedFocus>
        ) : null}
      </SheetLibrary>
    </SheetBackdropContext>
  )
}

function SheetHandle() {
  return (
    <View style={styles.handle}>
      <View style={styles.handleBar} />
    </View>
  )
}

type BackdropSettings = Pick<
  BottomSheetProps,
  'backdropTestID' | 'dismissable' | 'onDismiss' | 'visible'
>

const SheetBackdropContext = createContext<BackdropSettings>({
  dismissable: false,
  onDismiss: () => undefined,
  visible: false,
})

function SheetBackdrop(backdropProps: BottomSheetBackdropProps) {
  const {t} = useTranslation()
  const {backdropTestID, dismissable, onDismiss, visible} = useContext(SheetBackdropContext)
  const tapBeside = useTapBeside(visible, onDismiss)
  if (!visible) return null
  return (
    <BottomSheetBackdrop
      {...backdropProps}
      accessible={false}
      appearsOnIndex={0}
      disappearsOnIndex={-1}
      pressBehavior="none"
    >
      <Pressable
        accessibilityLabel={t('shared:close')}
        accessible={dismissable}
        onPress={dismissable ? tapBeside : undefined}
        role="button"
        style={StyleSheet.absoluteFill}
      >
        <View style={styles.backdropMarker} testID={backdropTestID} />
      </Pressable>
    </BottomSheetBackdrop>
  )
}

const styles = StyleSheet.create({
  backdropMarker: {height: 50, top: 100, width: 50},
  content: {alignItems: 'center'},
  detached: {marginHorizontal: StyleConstants.SPACING},
  handle: {alignItems: 'center', height: handleHeight, justifyContent: 'center'},
  handleBar: {
    backgroundColor: sheetHandleColor,
    borderRadius: StyleConstants.ROUNDNESS,
    height: 4,
    width: 40,
  },
})
