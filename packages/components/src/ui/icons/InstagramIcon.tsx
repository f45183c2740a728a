import {MaterialIcon} from './MaterialIcon'

/** The other icon set has no brands. */
export function InstagramIcon({color, size}: {color?: string; size?: number}) {
  return <MaterialIcon color={color} name="instagram" size={size} />
}
