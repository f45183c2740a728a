import type {ReactNode} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {KeyboardAwareScrollView} from '@/ui/keyboard/keyboardViews'
import {StyleConstants} from '@/ui/look/styleConstants'

type LoginFormFrameProps = {
  alignCenter: boolean
  children: ReactNode
  /** Stays at the top left while the form scrolls. */
  floatingBackButton: ReactNode
  /** Whether the form begins at the top, under its host's header. */
  isUnderHeader: boolean
}

/** Registering, the longest of the forms, stands in the middle of a phone. */
const usualFormHeight = 570
/** The floating button needs it. */
const leastRoomAbove = 72
/** A note and the button below the last field, which the keyboard leaves in view. */
const buttonRoom = 132

/** Keeps the form in the middle, and above the keyboard. */
export function LoginFormFrame({
  alignCenter,
  children,
  floatingBackButton,
  isUnderHeader,
}: LoginFormFrameProps) {
  const insets = useSafeAreaInsets()
  const {height} = useWindowDimensions()
  // The same for every step: what stays on the screen stays in its place.
  const paddingTop = insets.top + Math.max(leastRoomAbove, (height - usualFormHeight) / 2)
  return (
    <View style={styles.fill}>
      {floatingBackButton && (
        <View style={[styles.floatingBack, {top: insets.top + StyleConstants.SPACING}]}>
          {floatingBackButton}
        </View>
      )}
      <KeyboardAwareScrollView
        contentContainerStyle={[styles.page, !isUnderHeader && {paddingTop}]}
        keyboardOffset={buttonRoom}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={styles.fill}
      >
        <View style={[styles.content, alignCenter && styles.centredContent]}>{children}</View>
      </KeyboardAwareScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  centredContent: {alignSelf: 'center'},
  content: {gap: StyleConstants.SPACING * 1.5, maxWidth: 500, width: '100%'},
  fill: {flex: 1},
  floatingBack: {left: StyleConstants.SPACING, position: 'absolute', zIndex: 1},
  page: {flexGrow: 1, padding: StyleConstants.SPACING},
})
