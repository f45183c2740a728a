import {MaterialIcon} from './MaterialIcon'

/** Lucide has no brand icons. */
export function InstagramIcon({color, size}: {color?: string; size?: number}) {
  return <MaterialIcon color={color} name="instagram" size={size} />
}
