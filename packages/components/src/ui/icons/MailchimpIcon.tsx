import brands from '@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/FontAwesome6_Brands.ttf'
import createIconSet from '@expo/vector-icons/createIconSet'

// Importing the whole icon set would load two more fonts.
const Brands = createIconSet({mailchimp: 62878}, 'FontAwesome6Brands-Regular', brands)

export function MailchimpIcon({color, size = 24}: {color?: string; size?: number}) {
  // The glyph is narrower than other icons.
  const square = {textAlign: 'center', width: size} as const
  return <Brands color={color} name="mailchimp" size={size} style={square} />
}
