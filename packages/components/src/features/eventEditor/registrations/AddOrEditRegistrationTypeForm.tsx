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
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {ZorviInputHelper} from '@/ui/inputs/ZorviInputHelper'
import {KeyboardBar} from '@/ui/keyboard/keyboardViews'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {describeLeastPrice} from '../eventForm'
import {readWholeNumber} from '../readWholeNumber'

type AddOrEditRegistrationTypeFormProps = {
  absorbFees: boolean
  currency: string
  /** The stored event, whose places may be taken already. */
  eventId: string
  /** Null adds one. */
  onSave: (type: EventRegistrationType) => void
  selectedType: (EventRegistrationType & {id: string}) | null
}

/** What the back end takes; the fields tell how much is too much. */
const longestLabel = 250
const longestDescription = 10_000

const usualCap = 20
const guestsFeature = 'Events_Edit_RegistrationType_GuestsToggled'

const toText = (number: number) => (number > 0 ? String(number) : '')

/** One way to come: its name, price, places and guests. */
export function AddOrEditRegistrationTypeForm(props: AddOrEditRegistrationTypeFormProps) {
  const {absorbFees, currency, eventId, onSave, selectedType} = props
  const dispatch = useAppDispatch()
  const {communityId} = useContext(CommunityContext)
  const {bottom} = useSafeAreaInsets()
  const {t} = useTranslation()
  const attendance = useEventAttendance(eventId)
  const [type, setType] = useState<EventRegistrationType>(selectedType ?? {})
  const [capEnabled, setCapEnabled] = useState(Boolean(type.cap))
  const [cap, setCap] = useState(type.cap || usualCap)
  const [guestsEnabled, setGuestsEnabled] = useState(Boolean(type.guestSettings))
  const [guests, setGuests] = useState({max: 0, priceInCents: 0, ...type.guestSettings})
  const [wasTried, setWasTried] = useState(false)
  const change = (changes: EventRegistrationType) => setType({...type, ...changes})
  const {description = '', name = '', priceInCents = 0} = type

  // Nobody is paid for a personal event.
  const hasPrices = communityId !== ''
  const least = CurrencyUtils.MinimumChargeInCents(currency)
  const complain = (price: number) =>
    price > 0 && price < least
      ? t('events:priceTooLow') + t('shared:betweenSentences') + describeLeastPrice(currency)
      : ''
  const mistakes = {
    guestPrice: guestsEnabled ? complain(guests.priceInCents) : '',
    name: name.trim() ? '' : t('shared:name'),
    price: complain(priceInCents),
  }
  const oneMore = {[selectedType?.id ?? '']: {cap: cap + 1}}
  const isBelowAttendance =
    selectedType !== null &&
    eventId !== '' &&
    cap > 0 &&
    IsRegistrationClosed({registrationTypes: oneMore}, attendance, selectedType.id)

  const save = () => {
    setWasTried(true)
    const isTooLong = name.trim().length > longestLabel || description.length > longestDescription
    if (isTooLong || mistakes.guestPrice || mistakes.name || mistakes.price) return
    const isPaid = priceInCents > 0 || (guestsEnabled && guests.priceInCents > 0)
    onSave({
      cap: capEnabled ? cap || null : null,
      currency: isPaid ? currency : '',
      description,
      guestSettings: guestsEnabled ? guests : null,
      name: name.trim(),
      priceInCents,
    })
  }
  const drawPrice = (
    price: number,
    onChange: (price: number) => void,
    look: {error: string; label: string; placeholder: string; testID: string},
  ) => (
    <PriceInput
      {...look}
      absorbFees={absorbFees}
      communityId={communityId}
      context="event"
      onChange={text => onChange(readCents(text, currency))}
      showFeeBreakdown={false}
      value={price > 0 ? CurrencyUtils.ConvertToBasicUnit(price, currency) : undefined}
    />
  )
  return (
    <>
      <ZorviScrollView
        contentContainerStyle={styles.form}
        hasBottomBar
        keyboardOffset={120}
        keyboardShouldPersistTaps="handled"
        testID={TestId.EditEvent_RegistrationType_ScrollView}
      >
        <NewZorviTextInput
          error={wasTried && mistakes.name}
          label={t('shared:label')}
          maxTextLength={longestLabel}
          onChangeText={text => change({name: text})}
          returnKeyType="done"
          testID={TestId.EditEvent_RegistrationType_NameInput}
          value={name}
        />
        <NewZorviTextInput
          label={t('shared:description')}
          maxTextLength={longestDescription}
          multiline
          onChangeText={text => change({description: text})}
          testID={TestId.EditEvent_RegistrationType_DescriptionInput}
          value={description}
        />
        {hasPrices &&
          drawPrice(priceInCents, price => change({priceInCents: price}), {
            error: wasTried ? mistakes.price : '',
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
              drawPrice(guests.priceInCents, price => setGuests({...guests, priceInCents: price}), {
                error: wasTried ? mistakes.guestPrice : '',
                label: t('events:registrationGuestPrice'),
                placeholder: t('shared:free'),
                testID: TestId.EditEvent_RegistrationType_GuestPriceInput,
              })}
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
