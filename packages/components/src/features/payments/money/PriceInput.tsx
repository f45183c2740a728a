import Tag from 'lucide-react-native/icons/tag'
import {useEffect, useRef, useState} from 'react'
import {Keyboard, StyleSheet, type TextInputInstance, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {isOutOfLimits} from '@/model/payments/money/payoutRules'
import {toPriceText} from '@/model/payments/money/priceText'
import {useGroupCurrency} from '@/model/payments/money/useGroupCurrency'
import {type PriceContext, usePricePayout} from '@/model/payments/money/usePricePayout'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {CurrencySelector} from './CurrencySelector'
import {FeesLink} from './FeesLink'
import {Flag} from './Flag'

type PriceInputProps = {
  /** The group bears the fees: shows what it keeps. Otherwise what a payer pays. */
  absorbFees?: boolean
  /** by default the active group */
  communityId?: string
  context: PriceContext
  /** Of something that has its price already; by default the group's, which can be chosen here. */
  currency?: string
  /** Shown as a value that can be pressed, and not typed into. */
  disabled?: boolean
  /** Marks the field; a text is also shown under it. */
  error?: boolean | string
  helperText?: string
  label?: string
  /** Gets the text as typed: `readPrice` and `readCents` understand it. */
  onChange: (text: string) => void
  onFocus?: () => void
  placeholder?: string
  showFeeBreakdown?: boolean
  testID?: string
  /** in the currency's basic unit */
  value: number | undefined
}

/** Points and commas take no digit's room; cents have theirs once the point is there. */
const longestPrice = (text: string, currency: string) => {
  const points = text.match(/[.,]/g)?.length ?? 0
  const cents = points > 0 && !CurrencyUtils.IsZeroDecimalCurrency(currency) ? 2 : 0
  return CurrencyUtils.MaxDigitsByCurrency(currency) + points + cents
}

/** Opens the keyboard only once the sheet before the field is gone. */
const focusDelay = 500

/** A price in the group's currency, which has to be chosen first. */
export function PriceInput({
  absorbFees = true,
  communityId,
  context,
  currency: givenCurrency,
  disabled = false,
  error = false,
  helperText,
  label,
  onChange,
  onFocus,
  placeholder,
  showFeeBreakdown = true,
  testID,
  value,
}: PriceInputProps) {
  const activeId = useSelector(selectActiveCommunityId)
  const groupId = communityId ?? activeId
  const communityProfile = useCommunityProfile(groupId)
  const groupCurrency = useGroupCurrency(groupId)
  const currency = givenCurrency ?? groupCurrency
  const input = useRef<TextInputInstance>(null)
  const [isChoosing, setIsChoosing] = useState(false)
  const focusTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(focusTimer.current), [])
  // The value may be a rounded one: redrawn at each letter, it would swallow the point.
  const [typed, setTyped] = useState<string>()
  const text = typed ?? toPriceText(value)

  // Until then the field is a button: a keyboard that passes it opens nothing.
  const mustChoose = currency === ''
  const {t} = useTranslation()
  const mayChoose = useHasRolePermission({communityId: groupId, permission: 'admin'})
  const help = mustChoose && !mayChoose ? t('payments:currencyByAdmin') : helperText
  const chooseCurrency = () => {
    Keyboard.dismiss()
    input.current?.blur()
    setIsChoosing(true)
  }
  const amount = CurrencyUtils.ConvertToSmallestUnit(value ?? 0, currency ?? '')

  return (
    <View>
      <View style={disabled && styles.disabled}>
        <NewZorviTextInput
          LeftIcon={context === 'attendee' ? undefined : Tag}
          RightComponent={
            currency ? (
              <CurrencyButton
                currency={currency}
                onPress={disabled || givenCurrency || !mayChoose ? undefined : chooseCurrency}
              />
            ) : undefined
          }
          error={error || isOutOfLimits(amount, currency ?? '')}
          inputMode="decimal"
          label={label}
          onBlur={() => setTyped(undefined)}
          onChangeText={entry => {
            // A field that cuts what is pasted would make another price of it.
            if (entry.length > longestPrice(entry, currency ?? '')) return
            setTyped(entry)
            onChange(entry)
          }}
          onFocus={onFocus}
          onPress={disabled ? onFocus : mustChoose && mayChoose ? chooseCurrency : undefined}
          placeholder={placeholder}
          presentationOnly={disabled || mustChoose}
          ref={input}
          selectTextOnFocus
          testID={testID}
          value={mustChoose ? text || undefined : text}
        />
      </View>
      {help && !(typeof error === 'string' && error) ? (
        <ZorviTypography
          color={NewPalette.grey[500]}
          style={styles.helper}
          variant="caption-regular"
        >
          {help}
        </ZorviTypography>
      ) : null}
      {value && showFeeBreakdown ? (
        <PayoutLine absorbFees={absorbFees} communityId={groupId} context={context} value={value} />
      ) : null}
      <CurrencySelector
        communityId={groupId}
        communityProfile={communityProfile}
        onCurrencyChange={() => {
          focusTimer.current = setTimeout(() => input.current?.focus(), focusDelay)
        }}
        onDismiss={() => setIsChoosing(false)}
        visible={isChoosing}
      />
    </View>
  )
}

/** Inside a field that is a button itself, the flag only tells. */
function CurrencyButton({currency, onPress}: {currency: string; onPress?: () => void}) {
  const {t} = useTranslation()
  const flag = (
    <View style={styles.flag}>
      <Flag currency={currency} />
    </View>
  )
  if (!onPress) return flag
  return (
    <FadingPressable
      accessibilityLabel={`${t('memberships:chooseCurrency')}, ${currency.toUpperCase()}`}
      hitSlop={12}
      onPress={onPress}
      role="button"
      testID={TestId.MembershipTierEdit_FlagButton}
    >
      {flag}
    </FadingPressable>
  )
}

type PayoutLineProps = {
  absorbFees: boolean
  communityId: string
  context: PriceContext
  value: number
}

function PayoutLine({absorbFees, communityId, context, value}: PayoutLineProps) {
  const {grossPrice, netPrice} = usePricePayout({communityId, context, value})
  const payerKey = context === 'event' ? 'payments:attendeePays' : 'payments:memberPays'
  return (
    <View style={styles.payout}>
      <View style={styles.rule} />
      <View style={styles.payoutRow} testID={TestId.Price_ServiceFee}>
        <ZorviTypography
          color={NewPalette.grey[500]}
          style={styles.payoutText}
          variant="body2-regular"
        >
          <TranslatedMarkup
            components={{}}
            i18nKey={absorbFees ? 'payments:netPayoutWithPrice' : payerKey}
            values={{price: absorbFees ? netPrice : grossPrice}}
          />
        </ZorviTypography>
        <FeesLink color={NewPalette.grey[500]} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  disabled: {opacity: 0.5},
  // No higher than the text beside it.
  flag: {marginVertical: -8},
  helper: {paddingLeft: 4, paddingTop: 4},
  payout: {flexDirection: 'row', gap: 12, marginTop: 8},
  payoutRow: {flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingVertical: 4},
  payoutText: {flexGrow: 1},
  rule: {backgroundColor: NewPalette.grey[200], width: 1},
})
