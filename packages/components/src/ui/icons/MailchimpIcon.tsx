import brands from '@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/FontAwesome6_Brands.ttf'
import createIconSet from '@expo/vector-icons/createIconSet'

// The set as a whole would bring two more fonts along.
const Brands = createIconSet({mailchimp: 62878}, 'FontAwesome6Brands-Regular', brands)

export function MailchimpIcon({color, size = 24}: {color?: string; size?: number}) {
  // The drawing is narrower than others, beside which it stands.
  const square = {textAlign: 'center', width: size} as const
  return <Brands color={color} name="mailchimp" size={size} style={square} />
}
