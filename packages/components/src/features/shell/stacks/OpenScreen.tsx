import {useIsFocused} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {StyleSheet} from 'react-native'
import {FocusedWhenOpen} from '@/ui/focus/FocusedWhenOpen'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'

/** Marks a screen as the page's main content, and focuses it when it opens. */
export function OpenScreen({children}: {children: ReactNode}) {
  const isOpen = useIsFocused()
  return (
    <ScreenInViewContext value={isOpen}>
      <FocusedWhenOpen isMain isOpen={isOpen} style={styles.screen}>
        {children}
      </FocusedWhenOpen>
    </ScreenInViewContext>
  )
}

const styles = StyleSheet.create({screen: {flex: 1}})
