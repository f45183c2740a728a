import {createElement} from 'react'
import {View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {useNamedIcon} from './useNamedIcon'

type NamedIconProps = {color?: string; name: string | undefined; size: number}

/** Nothing for a name that the set lacks; an empty place until the set is there. */
export function NamedIcon({color = NewPalette.grey[950], name, size}: NamedIconProps) {
  const Icon = useNamedIcon(name)
  if (Icon === null) return null
  // A place of its own keeps the icon's size beside a long name.
  return (
    <View style={{height: size, width: size}}>{Icon && createElement(Icon, {color, size})}</View>
  )
}
