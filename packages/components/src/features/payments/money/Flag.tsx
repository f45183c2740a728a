import {Text} from 'react-native'
import {SupportedPresentmentCurrencies} from '@/model/payments/money/SupportedPresentmentCurrencies'

type FlagProps = {currency: string; size?: number}

/** Stands for a currency; empty for one that groups can't charge. */
export const Flag = ({currency, size = 24}: FlagProps) => (
  <Text allowFontScaling={false} aria-hidden style={{fontSize: size, lineHeight: size * 1.3}}>
    {SupportedPresentmentCurrencies[currency]?.flag}
  </Text>
)
