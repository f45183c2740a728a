import {randomUUID} from 'expo-crypto'
import Minus from 'lucide-react-native/icons/minus'
import Plus from 'lucide-react-native/icons/plus'
import Trash from 'lucide-react-native/icons/trash-2'
import {memo, useCallback, useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {RsvpStatus} from '@/model/events/eventRecords'
import {EventGuestPrice} from '@/model/events/rules/eventPrices'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {
  getGuestLimit,
  getPendingType,
  getWaitlistInfo,
  hasGuestList,
  isPartyClosed,
  listGuests,
} from '@/model/registration/registrationRules'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {GandroContext} from '@/ui/flow/GandroContext'
import type {GandroStepComponentProps} from '@/ui/flow/GandroStep'
import {StepIntro} from '@/ui/flow/StepIntro'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {PlaceLossWarning} from './PlaceLossWarning'
import {type RegistrationFlowState, useRegistrationFlow} from './RegistrationFlowContext'
import {RegistrationNavContainer} from './RegistrationNavContainer'

/** Lets the user add guests. */
export function GuestsStep({screenName}: GandroStepComponentProps) {
  const {onNext} = useContext(GandroContext)
  const {change, state} = useRegistrationFlow()
  const {t} = useTranslation()
  const [isChecked, setIsChecked] = useState(false)
  const {pendingGuests, userId} = state
  const guests = listGuests(pendingGuests)
  const type = getPendingType(state)
  const {price} = useGuestPrice(state)

  const remove = useCallback(
    (guestId: string) =>
      change(choice => ({pendingGuests: {...choice.pendingGuests, [guestId]: null}})),
    [change],
  )
  const rename = useCallback(
    (guestId: string, fullName: string) =>
      change(choice => ({
        pendingGuests: {
          ...choice.pendingGuests,
          [guestId]: {...choice.pendingGuests[guestId], fullName},
        },
      })),
    [change],
  )
  const submit = () => {
    setIsChecked(true)
    if (guests.some(({fullName}) => !fullName?.trim())) return
    const named = guests.map(({id, ...guest}) => [id, {...guest, fullName: guest.fullName?.trim()}])
    const changed = {...pendingGuests, ...Object.fromEntries(named)}
    change({pendingGuests: changed})
    void onNext({pendingGuests: changed})
  }
  const waitlist = getWaitlistInfo(state)
  return (
    <RegistrationNavContainer
      bottomElement={<PlaceLossWarning />}
      buttonLabel={waitlist?.waits ? t('shared:joinWaitlist') : undefined}
      onNext={submit}
      screen={screenName}
      testIdNext={TestId.EventRegistration_Guests_Next}
    >
      <StepIntro
        title={[
          t(type?.guestSettings ? 'events:guestsAdd' : 'events:guests'),
          type?.name || t('events:rsvpGoing'),
        ].join(' · ')}
      />
      <Party onRemove={remove} state={state} />
      <MemberListItemCompact showBadges userId={userId} />
      {guests.length > 0 && (
        <ZorviTypography color={NewPalette.grey[500]}>
          {t('events:guestsInstructions')}
        </ZorviTypography>
      )}
      {guests.map(({fullName = '', id}, index) => (
        <GuestRow
          fullName={fullName}
          guestId={id}
          isMissing={isChecked && !fullName.trim()}
          key={id}
          number={index + 1}
          onRemove={remove}
          onRename={rename}
          price={price}
        />
      ))}
    </RegistrationNavContainer>
  )
}

GuestsStep.shouldShow = async (state: RegistrationFlowState) =>
  state.pendingNewRsvpState === RsvpStatus.GOING && hasGuestList(state)

/**
 * The price for new guests. Empty if the hosts no longer allow any: registered guests keep their agreed
 * prices.
 */
const useGuestPrice = (state: RegistrationFlowState) => {
  const {i18n, t} = useTranslation()
  const {currency, guestSettings, id} = getPendingType(state) ?? {}
  if (!guestSettings) return {isFree: true, price: ''}
  const price = EventGuestPrice({event: state.event, registrationTypeId: id})
  const isFree = price <= 0
  return {
    isFree,
    price: isFree
      ? t('shared:free')
      : CurrencyUtils.Format(price, i18n.language, currency || state.event.currency || 'usd'),
  }
}

type PartyProps = {onRemove: (guestId: string) => void; state: RegistrationFlowState}

/** The number of guests, and the remaining places or waitlist position. */
function Party({onRemove, state}: PartyProps) {
  const {change} = useRegistrationFlow()
  const {t} = useTranslation()
  const {isFree, price} = useGuestPrice(state)
  const guests = listGuests(state.pendingGuests)
  const isClosed = isPartyClosed(state)
  const max = getPendingType(state)?.guestSettings?.max ?? 0
  const last = guests.at(-1)
  const add = () => {
    // A new id for each guest, because removed guests stay in the record as null.
    const guest = {fullName: '', order: Math.max(last?.order ?? 0, guests.length + 1)}
    change({pendingGuests: {...state.pendingGuests, [randomUUID()]: guest}})
  }
  return (
    <View style={styles.box}>
      <View style={styles.line}>
        <View style={styles.texts}>
          <ZorviTypography variant="body1-medium">
            {[t('events:guests'), isFree ? price : t('events:guestPriceEach', {price})]
              .filter(Boolean)
              .join(' · ')}
          </ZorviTypography>
          {(isClosed || max > 0) && (
            <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
              {isClosed ? t('events:registrationClosed') : t('events:guestsLimit', {count: max})}
            </ZorviTypography>
          )}
        </View>
        <View style={styles.counter}>
          <CounterButton
            Icon={Minus}
            disabled={!last}
            label={t('events:guestRemoveOne')}
            onPress={() => last && onRemove(last.id)}
            testID={TestId.Event_GuestMinusButton}
          />
          <ZorviTypography aria-live="polite" variant="body1-semibold">
            {guests.length}
          </ZorviTypography>
          <CounterButton
            Icon={Plus}
            disabled={guests.length >= getGuestLimit(state)}
            label={t('events:guestAddOne')}
            onPress={add}
            testID={TestId.Event_GuestPlusButton}
          />
        </View>
      </View>
      <WaitlistNote state={state} />
      <View style={styles.total}>
        <ZorviTypography>{t('events:totalRegistered')}</ZorviTypography>
        <ZorviTypography variant="body1-semibold">{guests.length + 1}</ZorviTypography>
      </View>
    </View>
  )
}

type CounterButtonProps = {
  Icon: ButtonIcon
  disabled: boolean
  label: string
  onPress: () => void
  testID: string
}

const CounterButton = ({Icon, disabled, label, onPress, testID}: CounterButtonProps) => (
  <FadingPressable
    accessibilityLabel={label}
    aria-disabled={disabled}
    disabled={disabled}
    hitSlop={8}
    onPress={onPress}
    role="button"
    style={[styles.counterButton, disabled && {borderColor: NewPalette.grey[200]}]}
    testID={testID}
  >
    <Icon color={disabled ? NewPalette.grey[200] : NewPalette.secondary.base} size={20} />
  </FadingPressable>
)

function WaitlistNote({state}: {state: RegistrationFlowState}) {
  const {t} = useTranslation()
  const waitlist = getWaitlistInfo(state)
  if (!waitlist) return null
  const {hasWaitlist, left, position, total, waits} = waitlist
  const places = t('events:waitlistSpotsLeft', {count: left, total})
  const wait = t('events:waitlistPotentialSpot', {count: position})
  // Mentions remaining places if they are too few for the party.
  const text = hasWaitlist ? wait : `${places} · ${wait}`
  return (
    <ZorviTypography
      color={waits ? NewPalette.error.base : NewPalette.grey[500]}
      variant="body2-regular"
    >
      {waits ? text : places}
    </ZorviTypography>
  )
}

type GuestRowProps = {
  fullName: string
  guestId: string
  isMissing: boolean
  number: number
  onRemove: (guestId: string) => void
  onRename: (guestId: string, fullName: string) => void
  price: string
}

const GuestRow = memo(function GuestRow({
  fullName,
  guestId,
  isMissing,
  number,
  onRemove,
  onRename,
  price,
}: GuestRowProps) {
  const {t} = useTranslation()
  return (
    <NewZorviTextInput
      RightComponent={
        <FadingPressable
          accessibilityLabel={`${t('shared:delete')} #${number}`}
          hitSlop={10}
          onPress={() => onRemove(guestId)}
          role="button"
          testID={`${TestId.Event_GuestRemoveButton}-${number}`}
        >
          <Trash color={NewPalette.grey[500]} size={20} />
        </FadingPressable>
      }
      autoCapitalize="words"
      error={isMissing && t('shared:required')}
      label={[`${t('events:guest')} #${number}`, price].filter(Boolean).join(' · ')}
      onChangeText={text => onRename(guestId, text)}
      testID={`${TestId.Event_GuestNameInput}-${number}`}
      value={fullName}
    />
  )
})

const styles = StyleSheet.create({
  box: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 12,
    padding: StyleConstants.SPACING,
  },
  counter: {alignItems: 'center', flexDirection: 'row', gap: 12},
  counterButton: {
    alignItems: 'center',
    borderColor: NewPalette.secondary.base,
    borderRadius: 18,
    borderWidth: 1,
    height: 36,
    justifyContent: 'center',
    width: 36,
  },
  line: {alignItems: 'center', flexDirection: 'row', gap: 12},
  texts: {flex: 1},
  total: {flexDirection: 'row', justifyContent: 'space-between'},
})
