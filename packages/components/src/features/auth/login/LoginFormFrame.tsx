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
  /** Whether the form starts at the top, below the header of its modal. */
  isUnderHeader: boolean
}

/** Height of the registration form, the longest one. It is centered vertically. */
const longestFormHeight = 570
/** Space for the floating back button. */
const minTopPadding = 72
/** Space for the note and the button below the focused field, which stay visible above the keyboard. */
const buttonSpace = 132

/** Centers the form, and keeps it above the keyboard. */
export function LoginFormFrame({
  alignCenter,
  children,
  floatingBackButton,
  isUnderHeader,
}: LoginFormFrameProps) {
  const insets = useSafeAreaInsets()
  const {height} = useWindowDimensions()
  // The same for all steps, so that elements don't jump.
  const paddingTop = insets.top + Math.max(minTopPadding, (height - longestFormHeight) / 2)
  return (
    <View style={styles.fill}>
      {floatingBackButton && (
        <View style={[styles.floatingBack, {top: insets.top + StyleConstants.SPACING}]}>
          {floatingBackButton}
        </View>
      )}
      <KeyboardAwareScrollView
        contentContainerStyle={[styles.page, !isUnderHeader && {paddingTop}]}
        keyboardOffset={buttonSpace}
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
