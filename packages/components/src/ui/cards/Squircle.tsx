import {LinearGradient} from 'expo-linear-gradient'
import type {ComponentType} from 'react'
import {StyleSheet, View} from 'react-native'
import {firstTwoWordsAcronym} from '@/translations/textHelpers'
import {Spinner} from '@/ui/buttons/Spinner'
import {MaterialIcon, type MaterialIconName} from '@/ui/icons/MaterialIcon'
import {NewPalette} from '@/ui/look/palette'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type IconName = MaterialIconName

/** Names that start in another script than Latin are shortened to their first letter. */
const initialsOf = (label: string) => {
  const isLatin = /^\P{L}*(?:\p{Script=Latin}|$)/u.test(label) && /[a-z0-9]/i.test(label)
  return isLatin ? firstTwoWordsAcronym(label) : (/\p{L}/u.exec(label)?.[0] ?? [...label.trim()][0])
}

export type SquircleProps = {
  Icon?: ComponentType<{color?: string; name?: IconName; size?: number}>
  /** "gradient": from the palette's primary to its secondary colour. */
  backgroundColor?: string
  busy?: boolean
  color?: string
  icon?: IconName
  iconMode?: 'circle' | 'square'
  iconSize?: number
  imageUri?: string
  /** Its initials show if there is no picture or icon. */
  label?: string
  labelSize?: number
  size?: number
}

/** A tile with rounded corners that shows a picture, an icon or initials. */
export function Squircle({
  Icon,
  backgroundColor = NewPalette.grey[200],
  busy = false,
  color = NewPalette.fg,
  icon,
  iconMode = 'square',
  iconSize = 30,
  imageUri,
  label = '',
  size = 38,
  labelSize = Math.round(size / 2),
}: SquircleProps) {
  const shape = {
    borderRadius: iconMode === 'circle' ? size : Math.round(size / 4),
    height: size,
    width: size,
  }

  const renderContent = () => {
    if (busy) return <Spinner size={24} />
    if (Icon) return <Icon color={color} name={icon} size={iconSize} />
    if (icon) return <MaterialIcon color={color} name={icon} size={iconSize} />
    if (imageUri) {
      return (
        <ZorviImage resizeHeight={size * 4} resizeWidth={size * 4} style={shape} uri={imageUri} />
      )
    }
    return (
      <ZorviTypography
        allowFontScaling={false}
        aria-hidden
        color={color}
        style={[styles.initials, {fontSize: labelSize, lineHeight: labelSize * 1.2}]}
      >
        {initialsOf(label)}
      </ZorviTypography>
    )
  }

  return backgroundColor === 'gradient' ? (
    <LinearGradient
      colors={[NewPalette.primary.base, NewPalette.secondary.base]}
      end={{x: 1, y: 1}}
      start={{x: 0, y: 0}}
      style={[styles.tile, shape]}
    >
      {renderContent()}
    </LinearGradient>
  ) : (
    <View style={[styles.tile, shape, {backgroundColor}]}>{renderContent()}</View>
  )
}

const styles = StyleSheet.create({
  initials: {fontWeight: '700', letterSpacing: 0, textAlign: 'center'},
  tile: {alignItems: 'center', flexShrink: 0, justifyContent: 'center', overflow: 'hidden'},
})
