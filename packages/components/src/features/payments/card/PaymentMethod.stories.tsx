import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {PaymentMethod} from './PaymentMethod'

/** The last one has no logo. */
const brands = ['amex', 'diners', 'discover', 'jcb', 'mastercard', 'visa', 'harbour card']

const AllBrands = () => (
  <View style={styles.column}>
    {brands.map(brand => (
      <PaymentMethod
        key={brand}
        paymentMethod={{
          card: {brand, expiresMonth: 7, expiresYear: 2023, last4: '1234'},
          type: 'card',
        }}
      />
    ))}
  </View>
)

const OnGrey = ({children}: {children: ReactNode}) => (
  <View style={styles.backdrop}>
    <View style={styles.paper}>{children}</View>
  </View>
)

const styles = StyleSheet.create({
  backdrop: {
    backgroundColor: NewPalette.grey[100],
    flex: 1,
    padding: 3 * StyleConstants.SPACING,
  },
  column: {alignItems: 'center'},
  paper: {backgroundColor: NewPalette.bg},
})

export const PaymentMethodStories: StoryGroup = {
  decorators: [OnGrey],
  stories: {'all brands': AllBrands, empty: () => <PaymentMethod paymentMethod={null} />},
  title: 'Payments/PaymentMethod',
}
