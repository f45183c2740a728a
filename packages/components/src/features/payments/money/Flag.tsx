import {Text} from 'react-native'
import {SupportedPresentmentCurrencies} from '@/model/payments/money/SupportedPresentmentCurrencies'

type FlagProps = {currency: string; size?: number}

/** The flag emoji of a currency; empty if the currency isn't supported. */
export const Flag = ({currency, size = 24}: FlagProps) => (
  <Text allowFontScaling={false} aria-hidden style={{fontSize: size, lineHeight: size * 1.3}}>
    {SupportedPresentmentCurrencies[currency]?.flag}
  </Text>
)
