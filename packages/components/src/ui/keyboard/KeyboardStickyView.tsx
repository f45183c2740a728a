import {type KeyboardAvoidingViewProps, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {Spacer} from '@/ui/layout/Spacer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {KeyboardAvoidingView} from './keyboardViews'

/** Keeps a screen's bottom button above the keyboard and the bottom safe area. */
export function KeyboardStickyView({children, style, ...viewProps}: KeyboardAvoidingViewProps) {
  const bar = useBottomBar()
  const {bottom} = useSafeAreaInsets()
  return (
    <>
      <KeyboardAvoidingView behavior="padding" {...viewProps}>
        <View ref={bar} style={[styles.footer, style]}>
          {children}
        </View>
      </KeyboardAvoidingView>
      <Spacer size={bottom} />
    </>
  )
}

const styles = StyleSheet.create({footer: {padding: StyleConstants.SPACING}})
