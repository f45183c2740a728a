import {createElement} from 'react'
import {View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {useNamedIcon} from './useNamedIcon'

type NamedIconProps = {color?: string; name: string | undefined; size: number}

/** Renders nothing for an unknown name, and an empty placeholder while the icon set is loading. */
export function NamedIcon({color = NewPalette.grey[950], name, size}: NamedIconProps) {
  const Icon = useNamedIcon(name)
  if (Icon === null) return null
  // The view keeps its size next to a long text.
  return (
    <View style={{height: size, width: size}}>{Icon && createElement(Icon, {color, size})}</View>
  )
}
