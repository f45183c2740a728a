import MaterialCommunityIcons from '@expo/vector-icons/MaterialCommunityIcons'

/** The other icon set has no brands. */
export function InstagramIcon({color, size}: {color?: string; size?: number}) {
  return <MaterialCommunityIcons color={color} name="instagram" size={size} />
}
