import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '../../../ui/inputs/NewZorviTextInput'
import {SwitchControl} from '../../../ui/inputs/SwitchControl'
import {ZorviScrollView} from '../../../ui/layout/ZorviScrollView'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {TestId} from '../../../ui/testIds/TestId'
import {useTranslation} from '../../../ui/translations/useTranslation'
import type {EventRegistrationType} from '../../events/eventRecords'
import {CurrencyUtils} from '../../payments/money/CurrencyUtils'
import {findLeastPrice} from '../eventForm'

type AddOrEditRegistrationTypeFormProps = {
  currency: string
  /** Nobody is paid for a personal event. */
  hasPrices: boolean
  onSave: (type: EventRegistrationType) => void
  type: EventRegistrationType | null
}

const usualCap = 20

/** Japanese keyboards write wide digits, and some people a comma. */
const toNumber = (text: string) => Number(text.normalize('NFKC').replace(',', '.').trim() || 0)
const toText = (number = 0) => (number ? String(number) : '')

/** One way to come: its name, price, places and guests. */
export function AddOrEditRegistrationTypeForm({
  currency,
  hasPrices,
  onSave,
  type,
}: AddOrEditRegistrationTypeFormProps) {
  const {i18n, t} = useTranslation()
  const toBasic = (amount = 0) => toText(CurrencyUtils.ConvertToBasicUnit(amount, currency))
  const factor = CurrencyUtils.IsZeroDecimalCurrency(currency) ? 1 : 100
  const [name, setName] = useState(type?.name ?? '')
  const [description, setDescription] = useState(type?.description ?? '')
  const [price, setPrice] = useState(toBasic(type?.priceInCents))
  const [hasCap, setHasCap] = useState(Boolean(type?.cap))
  const [cap, setCap] = useState(toText(type?.cap ?? usualCap))
  const [hasGuests, setHasGuests] = useState(Boolean(type?.guestSettings))
  const [guestLimit, setGuestLimit] = useState(toText(type?.guestSettings?.max ?? 1))
  const [guestPrice, setGuestPrice] = useState(toBasic(type?.guestSettings?.priceInCents))
  const [wasTried, setWasTried] = useState(false)

  const least = findLeastPrice(currency)
  const leastText = CurrencyUtils.Format(least * factor, i18n.language, currency)
  const complain = (text: string) => {
    const amount = toNumber(text)
    const isRight = amount === 0 || amount >= least
    return isRight
      ? ''
      : `${t('events:priceTooLow')}. ${t('events:priceTooLowBody', {price: leastText})}`
  }
  const mistakes = {
    guestPrice: hasGuests ? complain(guestPrice) : '',
    name: name.trim() ? '' : t('shared:required'),
    price: complain(price),
  }
  const toAmount = (text: string) => Math.round(toNumber(text) * factor)
  const toWhole = (text: string) => Math.abs(Math.trunc(toNumber(text))) || 0
  const save = () => {
    setWasTried(true)
    if (mistakes.guestPrice || mistakes.name || mistakes.price) return
    const isPaid = toAmount(price) > 0 || (hasGuests && toAmount(guestPrice) > 0)
    onSave({
      ...type,
      cap: hasCap ? toWhole(cap) || null : null,
      currency: isPaid ? currency : '',
      description,
      guestSettings: hasGuests
        ? {max: toWhole(guestLimit), priceInCents: toAmount(guestPrice)}
        : null,
      name: name.trim(),
      priceInCents: toAmount(price),
    })
  }
  return (
    <>
      <ZorviScrollView
        contentContainerStyle={styles.form}
        keyboardShouldPersistTaps="handled"
        testID={TestId.EditEvent_RegistrationType_ScrollView}
      >
        <NewZorviTextInput
          error={wasTried && mistakes.name}
          label={t('shared:label')}
          onChangeText={setName}
          testID={TestId.EditEvent_RegistrationType_NameInput}
          value={name}
        />
        <NewZorviTextInput
          label={t('shared:description')}
          multiline
          onChangeText={setDescription}
          testID={TestId.EditEvent_RegistrationType_DescriptionInput}
          value={description}
        />
        {hasPrices && (
          <NewZorviTextInput
            error={wasTried && mistakes.price}
            inputMode="decimal"
            label={`${t('events:price')} (${currency.toUpperCase()})`}
            onChangeText={setPrice}
            placeholder={t('shared:free')}
            testID={TestId.EditEvent_RegistrationType_PriceInput}
            value={price}
          />
        )}
        <SwitchControl
          description={t('events:registrationCapHelperText')}
          onValue={setHasCap}
          testID={TestId.EditEvent_RegistrationType_CapToggle}
          title={t('events:registrationCap')}
          value={hasCap}
        />
        {hasCap && (
          <NewZorviTextInput
            accessibilityLabel={t('events:registrationCap')}
            inputMode="numeric"
            onChangeText={setCap}
            testID={TestId.EditEvent_RegistrationType_CapInput}
            value={cap}
          />
        )}
        <SwitchControl
          description={t('events:registrationGuestToggleDescription')}
          onValue={setHasGuests}
          testID={TestId.EditEvent_RegistrationType_GuestToggle}
          title={t('events:registrationGuestToggle')}
          value={hasGuests}
        />
        {hasGuests && (
          <>
            <NewZorviTextInput
              inputMode="numeric"
              label={t('events:registrationGuestLimit')}
              onChangeText={setGuestLimit}
              testID={TestId.EditEvent_RegistrationType_GuestLimitInput}
              value={guestLimit}
            />
            {hasPrices && (
              <NewZorviTextInput
                error={wasTried && mistakes.guestPrice}
                inputMode="decimal"
                label={`${t('events:registrationGuestPrice')} (${currency.toUpperCase()})`}
                onChangeText={setGuestPrice}
                placeholder={t('shared:free')}
                testID={TestId.EditEvent_RegistrationType_GuestPriceInput}
                value={guestPrice}
              />
            )}
          </>
        )}
      </ZorviScrollView>
      <View style={styles.bar}>
        <NewZorviButton
          label={t('shared:save')}
          onPress={save}
          size="large"
          testID={TestId.EditEvent_RegistrationType_Save}
          width="100%"
        />
      </View>
    </>
  )
}

const styles = StyleSheet.create({
  bar: {
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    padding: StyleConstants.SPACING,
  },
  form: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
