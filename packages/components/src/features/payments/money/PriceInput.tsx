import Tag from 'lucide-react-native/icons/tag'
import {useEffect, useRef, useState} from 'react'
import {Keyboard, StyleSheet, type TextInputInstance, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {isOutOfLimits} from '@/model/payments/money/payoutRules'
import {findPrice, readPrice, toPriceText} from '@/model/payments/money/priceText'
import {useGroupCurrency} from '@/model/payments/money/useGroupCurrency'
import {type PriceContext, usePricePayout} from '@/model/payments/money/usePricePayout'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {ZorviInputHelper} from '@/ui/inputs/ZorviInputHelper'
import {NewPalette} from '@/ui/look/palette'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {CurrencySelector} from './CurrencySelector'
import {FeesLink} from './FeesLink'
import {Flag} from './Flag'

type PriceInputProps = {
  /** The group pays the fees: shows its net payout. Otherwise shows the price including fees. */
  absorbFees?: boolean
  /** by default the active group */
  communityId?: string
  context: PriceContext
  /** The currency of an existing price. By default the group's, which admins can choose here. */
  currency?: string
  /** Read-only. Pressing the field calls `onFocus`. */
  disabled?: boolean
  /** Marks the field as invalid. A text is shown below it. */
  error?: boolean | string
  helperText?: string
  label?: string
  /** Receives the typed text. Parse it with `readPrice` or `readCents`. */
  onChange: (text: string) => void
  onFocus?: () => void
  placeholder?: string
  showFeeBreakdown?: boolean
  testID?: string
  /** in the currency's basic unit */
  value: number | undefined
}

/** The maximum text length. Separators don't count as digits, and allow two more digits for cents. */
const getMaxLength = (text: string, currency: string) => {
  const points = text.match(/[.,]/g)?.length ?? 0
  const cents = points > 0 && !CurrencyUtils.IsZeroDecimalCurrency(currency) ? 2 : 0
  return CurrencyUtils.MaxDigitsByCurrency(currency) + points + cents
}

/** Waits for the currency sheet to close before focusing the field, in ms. */
const focusDelay = 500

/** A price field. Until the group has a currency, pressing it opens the currency selector. */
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
  // Shows the typed text while editing: `value` may be rounded, which would remove the decimal point.
  const [typed, setTyped] = useState('')
  const [isEditing, setIsEditing] = useState(false)
  const text = isEditing ? typed : toPriceText(value)
  const typedPrice = readPrice(typed)
  const isRounded = typedPrice !== value && Math.round(typedPrice) === value

  // Without a currency the field acts as a button, so that focusing it by keyboard doesn't open the sheet.
  const mustChoose = currency === ''
  const {i18n, t} = useTranslation()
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
          onBlur={() => setIsEditing(false)}
          onChangeText={entry => {
            // Ignores long entries, because `maxLength` would truncate a pasted price to a different one.
            const price = findPrice(entry)
            if (price.length > getMaxLength(price, currency ?? '')) return
            setTyped(entry)
            setIsEditing(true)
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
      {isRounded && (
        <ZorviInputHelper
          helperText={t('payments:roundedPrice', {
            price: CurrencyUtils.Format(amount, i18n.language, currency ?? ''),
          })}
        />
      )}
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
        <PayoutLine
          absorbFees={absorbFees}
          communityId={groupId}
          context={context}
          currency={givenCurrency}
          value={value}
        />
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

/** The currency's flag. It is a button only if `onPress` is given. */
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
  currency?: string
  value: number
}

function PayoutLine({absorbFees, communityId, context, currency, value}: PayoutLineProps) {
  const {grossPrice, netPrice} = usePricePayout({communityId, context, currency, value})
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
  // Keeps the flag from increasing the field's height.
  flag: {marginVertical: -8},
  helper: {paddingLeft: 4, paddingTop: 4},
  payout: {flexDirection: 'row', gap: 12, marginTop: 8},
  payoutRow: {flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingVertical: 4},
  payoutText: {flexGrow: 1},
  rule: {backgroundColor: NewPalette.grey[200], width: 1},
})
