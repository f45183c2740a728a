import {useEffect} from 'react'
import {Pressable, StyleSheet, Text, View} from 'react-native'
import {Portal} from 'react-native-paper'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {liveRegion} from '@/ui/announcements/liveRegion'
import {useAnnouncement} from '@/ui/announcements/useAnnouncement'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {usePress} from '@/ui/buttons/usePress'
import {useEscape} from '@/ui/focus/useEscape'
import {MaterialIcon, type MaterialIconName} from '@/ui/icons/MaterialIcon'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useCloseOnBack} from './useCloseOnBack'
import {backdropColor} from './overlayColors'

/** If several icons are given, `Icon` takes precedence over `icon`, and `icon` over `emoji`. */
export type ToastOptions = {
  Icon?: ButtonIcon
  autoDismiss?: boolean
  emoji?: string
  icon?: MaterialIconName
  onDismiss?: () => void
  subtext?: string
  testID?: string
  text?: string
}

const white = '#ffffff'
const glyphSize = 80

/** Shows a result in the middle of the dimmed screen. */
export function FullScreenToast({
  autoDismiss = true,
  onDismiss,
  subtext,
  testID,
  text,
  visible,
  ...glyph
}: ToastOptions & {visible: boolean}) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const delay = ANIMATIONS_DISABLED && !testID ? 20 : 3000
  useEffect(() => {
    if (!visible || !autoDismiss || !onDismiss) return undefined
    const timer = setTimeout(onDismiss, delay)
    return () => clearTimeout(timer)
  }, [autoDismiss, delay, onDismiss, visible])

  const message = [text, subtext].filter(Boolean).join('\n')
  useAnnouncement(visible ? message : '')
  useEscape(visible, () => onDismiss?.())
  useCloseOnBack(visible, onDismiss)
  // `usePress` ignores the second tap of a double tap, which would close the toast unread.
  const press = usePress(onDismiss && (() => onDismiss()))

  if (!visible) return null
  return (
    <Portal>
      <Pressable
        accessibilityLabel={message}
        {...liveRegion}
        accessibilityViewIsModal
        onPress={press}
        role="button"
        style={styles.screen}
        testID={testID}
      >
        <View style={styles.box}>
          <ToastGlyph {...glyph} />
          <Text style={styles.text}>{text}</Text>
          {subtext ? <Text style={styles.subtext}>{subtext}</Text> : null}
        </View>
      </Pressable>
    </Portal>
  )
}

function ToastGlyph({Icon, emoji, icon}: Pick<ToastOptions, 'Icon' | 'emoji' | 'icon'>) {
  if (Icon) return <Icon color={white} size={glyphSize} />
  if (icon) return <MaterialIcon color={white} name={icon} size={glyphSize} />
  return emoji ? <Text style={styles.emoji}>{emoji}</Text> : null
}

const styles = StyleSheet.create({
  box: {
    alignItems: 'center',
    backgroundColor: '#000c',
    borderRadius: StyleConstants.ROUNDNESS,
    justifyContent: 'center',
    minHeight: 250,
    padding: StyleConstants.SPACING,
    width: 250,
  },
  emoji: {fontSize: glyphSize},
  screen: {...StyleSheet.absoluteFill, ...ViewStyles.Centered, backgroundColor: backdropColor},
  subtext: {...TextStyles.body1, color: white, marginTop: 8, textAlign: 'center'},
  text: {
    ...TextStyles.h6,
    color: white,
    marginTop: StyleConstants.SPACING,
    textAlign: 'center',
  },
})
