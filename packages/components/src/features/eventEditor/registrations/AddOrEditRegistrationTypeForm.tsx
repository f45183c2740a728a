import {isEqual} from 'es-toolkit/predicate/isEqual'
import User from 'lucide-react-native/icons/user'
import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {PriceInput} from '@/features/payments/money/PriceInput'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import type {EventRegistrationType} from '@/model/events/eventRecords'
import {useEventAttendance} from '@/model/events/openEvent/useEventAttendance'
import {IsRegistrationClosed} from '@/model/events/rules/eventRights'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {readCents} from '@/model/payments/money/priceText'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewBadge} from '@/ui/badges/NewBadge'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {ZorviInputHelper} from '@/ui/inputs/ZorviInputHelper'
import {KeyboardBar} from '@/ui/keyboard/keyboardViews'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {describeMinimumPrice} from '../eventForm'
import {readWholeNumber} from '../readWholeNumber'

type AddOrEditRegistrationTypeFormProps = {
  absorbFees: boolean
  currency: string
  /** The currency of the event's existing price, for new types. */
  eventCurrency?: string
  /** The stored event, for its current registrations; empty for a new one. */
  eventId: string
  /** The type to edit; null to add a new one. */
  onSave: (type: EventRegistrationType) => void
  selectedType: (EventRegistrationType & {id: string}) | null
}

/** The back end rejects longer texts. The fields show by how much the limit is exceeded. */
const maxNameLength = 250
const maxDescriptionLength = 10_000

const defaultCap = 20
const guestsFeature = 'Events_Edit_RegistrationType_GuestsToggled'

const toText = (number: number) => (number > 0 ? String(number) : '')

/** Form for a registration type: name, price, capacity and guests. */
export function AddOrEditRegistrationTypeForm(props: AddOrEditRegistrationTypeFormProps) {
  const {absorbFees, currency: groupCurrency, eventCurrency, eventId, onSave, selectedType} = props
  // Existing prices keep their currency: the group may have chosen its own later.
  const ownCurrency = selectedType?.currency || eventCurrency
  const currency = ownCurrency ?? groupCurrency
  const dispatch = useAppDispatch()
  const {communityId} = useContext(CommunityContext)
  const {bottom} = useSafeAreaInsets()
  const {t} = useTranslation()
  const attendance = useEventAttendance(eventId)
  const [type, setType] = useState<EventRegistrationType>(selectedType ?? {})
  const [capEnabled, setCapEnabled] = useState(Boolean(type.cap))
  const [cap, setCap] = useState(type.cap || defaultCap)
  const [guestsEnabled, setGuestsEnabled] = useState(Boolean(type.guestSettings))
  const [guests, setGuests] = useState({max: 0, priceInCents: 0, ...type.guestSettings})
  const input = {cap, capEnabled, guests, guestsEnabled, type}
  const [initialInput] = useState(input)
  const [wasSubmitted, setWasSubmitted] = useState(false)
  const change = (changes: EventRegistrationType) => setType({...type, ...changes})
  const {description = '', name = '', priceInCents = 0} = type

  // Personal events can't be paid.
  const hasPrices = communityId !== ''
  const minimumPrice = CurrencyUtils.MinimumChargeInCents(currency)
  const findPriceError = (price: number) =>
    price > 0 && price < minimumPrice
      ? t('events:priceTooLow') + t('shared:betweenSentences') + describeMinimumPrice(currency)
      : ''
  const errors = {
    guestPrice: guestsEnabled ? findPriceError(guests.priceInCents) : '',
    name: name ? '' : t('shared:name'),
    price: findPriceError(priceInCents),
  }
  const typesWithHigherCap = {[selectedType?.id ?? '']: {cap: cap + 1}}
  const isBelowAttendance =
    selectedType !== null &&
    eventId !== '' &&
    cap > 0 &&
    IsRegistrationClosed({registrationTypes: typesWithHigherCap}, attendance, selectedType.id)

  const save = () => {
    setWasSubmitted(true)
    const isTooLong = name.length > maxNameLength || description.length > maxDescriptionLength
    if (isTooLong || errors.guestPrice || errors.name || errors.price) return
    const isPaid = priceInCents > 0 || (guestsEnabled && guests.priceInCents > 0)
    onSave({
      cap: capEnabled ? cap || null : null,
      currency: isPaid ? currency : '',
      description,
      guestSettings: guestsEnabled ? guests : null,
      name,
      priceInCents,
    })
  }
  const renderPriceInput = (
    price: number,
    onChange: (price: number) => void,
    inputProps: {error: string; label: string; placeholder: string; testID: string},
  ) => (
    <PriceInput
      {...inputProps}
      absorbFees={absorbFees}
      communityId={communityId}
      context="event"
      currency={ownCurrency}
      onChange={text => onChange(readCents(text, currency))}
      showFeeBreakdown={false}
      value={price > 0 ? CurrencyUtils.ConvertToBasicUnit(price, currency) : undefined}
    />
  )
  return (
    <>
      <LeaveGuard hasUnsavedChanges={!isEqual(input, initialInput)} isSaving={false} />
      <ZorviScrollView
        contentContainerStyle={styles.form}
        hasBottomBar
        keyboardOffset={120}
        keyboardShouldPersistTaps="handled"
        testID={TestId.EditEvent_RegistrationType_ScrollView}
      >
        <NewZorviTextInput
          error={wasSubmitted && errors.name}
          label={t('shared:label')}
          maxTextLength={maxNameLength}
          onChangeText={text => change({name: text})}
          returnKeyType="done"
          testID={TestId.EditEvent_RegistrationType_NameInput}
          value={name}
        />
        <NewZorviTextInput
          label={t('shared:description')}
          maxTextLength={maxDescriptionLength}
          multiline
          onChangeText={text => change({description: text})}
          testID={TestId.EditEvent_RegistrationType_DescriptionInput}
          value={description}
        />
        {hasPrices &&
          renderPriceInput(priceInCents, price => change({priceInCents: price}), {
            error: wasSubmitted ? errors.price : '',
            label: t('events:price'),
            placeholder: t('events:memberPrice'),
            testID: TestId.EditEvent_RegistrationType_PriceInput,
          })}
        <SwitchControl
          description={t('events:registrationCapHelperText')}
          onValue={setCapEnabled}
          testID={TestId.EditEvent_RegistrationType_CapToggle}
          title={t('events:registrationCap')}
          value={capEnabled}
        />
        {capEnabled && (
          <View style={styles.indented}>
            <NewZorviTextInput
              LeftIcon={User}
              accessibilityLabel={t('events:registrationCap')}
              inputMode="numeric"
              onChangeText={text => setCap(readWholeNumber(text))}
              returnKeyType="done"
              testID={TestId.EditEvent_RegistrationType_CapInput}
              value={toText(cap)}
            />
            {isBelowAttendance && (
              <ZorviInputHelper helperText={t('events:registrationCapBelowCurrentAttendance')} />
            )}
          </View>
        )}
        <SwitchControl
          Badge={<NewBadge size="tiny" userInteractionId={guestsFeature} />}
          description={t('events:registrationGuestToggleDescription')}
          onValue={isOn => {
            void dispatch(IncrementUserInteraction(guestsFeature))
            setGuestsEnabled(isOn)
          }}
          testID={TestId.EditEvent_RegistrationType_GuestToggle}
          title={t('events:registrationGuestToggle')}
          value={guestsEnabled}
        />
        {guestsEnabled && (
          <View style={styles.indented}>
            <NewZorviTextInput
              LeftIcon={User}
              inputMode="numeric"
              label={t('events:registrationGuestLimit')}
              onChangeText={text => setGuests({...guests, max: readWholeNumber(text)})}
              placeholder={t('events:noGuestLimit')}
              testID={TestId.EditEvent_RegistrationType_GuestLimitInput}
              value={toText(guests.max)}
            />
            {hasPrices &&
              renderPriceInput(
                guests.priceInCents,
                price => setGuests({...guests, priceInCents: price}),
                {
                  error: wasSubmitted ? errors.guestPrice : '',
                  label: t('events:registrationGuestPrice'),
                  placeholder: t('shared:free'),
                  testID: TestId.EditEvent_RegistrationType_GuestPriceInput,
                },
              )}
          </View>
        )}
      </ZorviScrollView>
      <KeyboardBar style={[styles.bar, {paddingBottom: StyleConstants.SPACING + bottom}]}>
        <NewZorviButton
          label={t('shared:save')}
          onPress={save}
          size="large"
          testID={TestId.EditEvent_RegistrationType_Save}
          width="100%"
        />
      </KeyboardBar>
    </>
  )
}

const styles = StyleSheet.create({
  bar: {
    backgroundColor: NewPalette.bg,
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    padding: StyleConstants.SPACING,
  },
  form: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  indented: {
    borderLeftColor: NewPalette.grey[200],
    borderLeftWidth: 1,
    gap: StyleConstants.SPACING,
    paddingLeft: StyleConstants.SPACING,
  },
})
