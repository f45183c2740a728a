import {createElement} from 'react'
import {NewPalette} from '../look/palette'
import {useNamedIcon} from './useNamedIcon'

type NamedIconProps = {color?: string; name: string | undefined; size: number}

/** Nothing for a name that the set lacks. */
export function NamedIcon({color = NewPalette.grey[950], name, size}: NamedIconProps) {
  const Icon = useNamedIcon(name)
  return Icon ? createElement(Icon, {color, size}) : null
}
