/*
 * Lays out the top bar of a page: `left` and `right` around a middle that holds either `center` or
 * the title. An opaque header takes up room in the page, while a transparent one floats over the
 * content and gets a background when `CoverFrame` reports that the cover has been scrolled away.
 * It passes that state down through `HeaderBackgroundContext`, so that buttons such as
 * `BackButton` can adapt.
 */
import type {ReactNode} from 'react'
import {Animated, type StyleProp, StyleSheet, type TextStyle, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useSlideOut} from '@/ui/look/useSlideOut'
import {ViewStyles} from '@/ui/look/viewStyles'
import {HeaderBackgroundContext, useIsCoverScrolledAway} from './CoverFrame'
import {TextHeader} from './TextHeader'

type MobileHeaderProps = {
  center?: ReactNode
  left?: ReactNode
  /** Width of the page's column, which the header matches on wide screens. */
  maxWidth?: '100%' | number
  right?: ReactNode
  title?: string
  titleStyle?: StyleProp<TextStyle>
  transparent?: boolean
  underline?: boolean
  visible?: boolean
}

export function MobileHeader({
  center,
  left,
  maxWidth,
  right,
  title = '',
  titleStyle,
  transparent = false,
  underline = false,
  visible = true,
}: MobileHeaderProps) {
  const {left: leftInset, right: rightInset, top: inset} = useSafeAreaInsets()
  const height = StyleConstants.MOBILE_HEADER_HEIGHT + inset
  const padding = transparent ? StyleConstants.SPACING / 2 : StyleConstants.SPACING
  // The width includes the side padding, which sits on the bar; the row below therefore subtracts
  // it twice. With a padding of 8, a column of 600 leaves a row of 584. '100%' is passed on as it
  // is, since nothing can be subtracted from a string.
  const column = maxWidth ?? (transparent ? StyleConstants.COLUMN : StyleConstants.BREAKPOINT_XS)
  // The hook stands before `&&` so that it runs on every render, whatever `transparent` is.
  const hasBackground = useIsCoverScrolledAway() && transparent
  const background = hasBackground ? 'own' : 'cover'
  const hidden = useSlideOut(!visible)

  // `styles.background` has to follow `styles.bar`: its `pointerEvents` of 'auto' replaces
  // 'box-none', so a filled bar catches touches while a clear one lets them through to the cover.
  return (
    <Animated.View
      style={[
        styles.bar,
        hasBackground && styles.background,
        {
          borderBottomWidth: underline || hasBackground ? 1 : 0,
          height,
          paddingLeft: leftInset + padding,
          paddingRight: rightInset + padding,
          paddingTop: inset,
          position: transparent ? 'absolute' : 'relative',
          top: hidden.interpolate({inputRange: [0, 1], outputRange: [0, -(inset + height)]}),
          zIndex: transparent ? 1 : undefined,
        },
      ]}
    >
      <HeaderBackgroundContext value={transparent ? background : null}>
        <View style={[styles.row, {maxWidth: column === '100%' ? column : column - 2 * padding}]}>
          {left}
          <View style={styles.middle}>
            {center ??
              (title !== '' && (
                <View style={[left ? styles.indented : null, right ? styles.apart : null]}>
                  <TextHeader style={titleStyle} title={title} />
                </View>
              ))}
          </View>
          {right}
        </View>
      </HeaderBackgroundContext>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  apart: {marginRight: 8},
  bar: {borderColor: NewPalette.grey[200], pointerEvents: 'box-none', width: '100%'},
  background: {backgroundColor: NewPalette.bg, pointerEvents: 'auto'},
  indented: {marginLeft: 12},
  middle: {flex: 1, pointerEvents: 'box-none'},
  row: {
    ...ViewStyles.Row,
    alignSelf: 'center',
    height: StyleConstants.MOBILE_HEADER_HEIGHT,
    pointerEvents: 'box-none',
    width: '100%',
  },
})
