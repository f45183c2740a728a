import {useState} from 'react'
import {type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet, View} from 'react-native'
import type {KeyboardAwareScrollViewProps} from '@/ui/keyboard/keyboardViews'
import {DropShadow} from './DropShadow'
import {ZorviScrollView} from './ZorviScrollView'

/** Shows a soft shadow at the top once the content is scrolled. */
export function DropShadowScrollView({onScroll, ...props}: KeyboardAwareScrollViewProps) {
  const [isScrolled, setIsScrolled] = useState(false)

  const updateIsScrolled = ({nativeEvent}: NativeSyntheticEvent<NativeScrollEvent>) =>
    setIsScrolled(nativeEvent.contentOffset.y > 0)

  return (
    <View style={styles.area}>
      <ZorviScrollView
        keyboardShouldPersistTaps="handled"
        onMomentumScrollEnd={updateIsScrolled}
        onScroll={event => {
          updateIsScrolled(event)
          onScroll?.(event)
        }}
        onScrollBeginDrag={() => setIsScrolled(true)}
        scrollEventThrottle={50}
        showsVerticalScrollIndicator={false}
        {...props}
      />
      <DropShadow visible={isScrolled} />
    </View>
  )
}

const styles = StyleSheet.create({area: {flex: 1}})
