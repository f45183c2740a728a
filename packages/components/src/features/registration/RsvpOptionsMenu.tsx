import CircleCheck from 'lucide-react-native/icons/circle-check'
import Star from 'lucide-react-native/icons/star'
import UserPlus from 'lucide-react-native/icons/user-plus'
import X from 'lucide-react-native/icons/x'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {FadingPressable} from '../../ui/buttons/FadingPressable'
import {StepIntro} from '../../ui/flow/StepIntro'
import {NewPalette} from '../../ui/look/palette'
import {StyleConstants} from '../../ui/look/styleConstants'
import {ZorviContextualMenu} from '../../ui/overlays/ZorviContextualMenu'
import {TestId} from '../../ui/testIds/TestId'
import {ZorviHyperlink} from '../../ui/text/ZorviHyperlink'
import {ZorviTypography} from '../../ui/text/ZorviTypography'
import {useTranslation} from '../../ui/translations/useTranslation'
import {selectActiveUserId} from '../auth/authSelectors'
import {ActiveEventContext} from '../events/activeEvent/ActiveEventContext'
import {type EventRecord, type ListedRegistrationType, RsvpStatus} from '../events/eventRecords'
import {IsPaidEvent} from '../events/rules/eventPrices'
import {useWaitlistState} from '../events/useWaitlistState'
import {CurrencyUtils} from '../payments/money/CurrencyUtils'

type RsvpOptionsMenuProps = {
  activeUserRegistrationTypeId?: string
  /** In the registration the options stand on the page; elsewhere in a sheet. */
  context: string
  /** Somebody else's: nothing is known of their prices, and nothing of theirs is locked. */
  forAttendee?: boolean
  onDismiss?: () => void
  onSelect: (status: RsvpStatus, registrationTypeId: string) => void
  /** Off leaves only the ways to come. */
  showNotGoingOptions?: boolean
  visible: boolean
}

type PureRsvpOptionsMenuProps = RsvpOptionsMenuProps & {
  event: EventRecord | null
  hasAlreadyPaid: boolean
  isWaitlisted: boolean
  registrationTypes: readonly ListedRegistrationType[]
  showWaitlist: boolean
  /** The person's own prices. */
  userSpecificPriceInCentsByRegistrationType: readonly ListedRegistrationType[]
  waitlistPosition: number
}

/** The answers that an event offers. */
export function RsvpOptionsMenu(props: RsvpOptionsMenuProps) {
  const [state] = useContext(ActiveEventContext)
  const {event, hasAlreadyPaid, registrationTypes} = state
  const userId = useSelector(selectActiveUserId)
  const {isWaitlisted, showWaitlist, waitlistPosition} = useWaitlistState({event, userId})
  const isOwn = !props.forAttendee
  return (
    <PureRsvpOptionsMenu
      {...props}
      event={event}
      hasAlreadyPaid={isOwn && hasAlreadyPaid}
      isWaitlisted={isOwn && isWaitlisted}
      registrationTypes={registrationTypes}
      showWaitlist={isOwn && showWaitlist}
      userSpecificPriceInCentsByRegistrationType={
        isOwn ? state.userSpecificPriceInCentsByRegistrationType : registrationTypes
      }
      waitlistPosition={waitlistPosition}
    />
  )
}

export function PureRsvpOptionsMenu(props: PureRsvpOptionsMenuProps) {
  const {context, hasAlreadyPaid, onDismiss, visible} = props
  const {t} = useTranslation()
  if (context === 'eventRegistrationFlow') {
    if (!visible) return null
    return (
      <>
        <StepIntro title={t('events:selectRegistration')} />
        <Options {...props} />
        {hasAlreadyPaid && (
          <ZorviTypography variant="body1-semibold">
            {t('events:cannotChangeRegistration')}
          </ZorviTypography>
        )}
      </>
    )
  }
  return (
    <ZorviContextualMenu
      accessibilityLabel={t('events:selectRegistration')}
      backdropTestID={TestId.Event_RsvpOptionsMenu_Dismiss}
      onDismiss={onDismiss}
      visible={visible}
    >
      <View style={styles.sheet}>
        <ZorviTypography role="heading" variant="title2-semibold">
          {t('events:selectRegistration')}
        </ZorviTypography>
        <Options {...props} />
      </View>
    </ZorviContextualMenu>
  )
}

const statusOf = ({goingStatus = RsvpStatus.GOING}: ListedRegistrationType) => goingStatus

function Options(props: PureRsvpOptionsMenuProps) {
  const {isWaitlisted, onDismiss, onSelect, registrationTypes, waitlistPosition} = props
  const {t} = useTranslation()
  const isGoing = (type: ListedRegistrationType) => statusOf(type) === RsvpStatus.GOING
  const offered = registrationTypes
    .map((type, index) => ({position: index + 1, type}))
    .filter(({type}) => (props.showNotGoingOptions ?? true) || isGoing(type))
  const waitlistNote = () => {
    if (isWaitlisted && waitlistPosition > 0) {
      return t('events:onWaitlistCount', {count: waitlistPosition})
    }
    return t(
      registrationTypes.some(isGoing) ? 'events:fullButWaitlist' : 'events:registrationIsClosed',
    )
  }
  return (
    <View role="radiogroup" style={styles.options}>
      {props.showWaitlist && (
        <ZorviTypography variant="body1-semibold">{waitlistNote()}</ZorviTypography>
      )}
      {offered.map(({position, type}) => (
        <Option
          event={props.event}
          isLocked={props.hasAlreadyPaid}
          isSelected={type.id === props.activeUserRegistrationTypeId}
          key={type.id}
          onPress={() => {
            if (props.context !== 'eventRegistrationFlow') onDismiss?.()
            onSelect(statusOf(type), type.id)
          }}
          ownPrice={
            props.userSpecificPriceInCentsByRegistrationType.find(({id}) => id === type.id)
              ?.priceInCents ?? 0
          }
          position={position}
          type={type}
        />
      ))}
    </View>
  )
}

type OptionProps = {
  event: EventRecord | null
  isLocked: boolean
  isSelected: boolean
  onPress: () => void
  ownPrice: number
  position: number
  type: ListedRegistrationType
}

const useLook = ({position, type}: OptionProps) => {
  const {t} = useTranslation()
  switch (statusOf(type)) {
    case RsvpStatus.INTERESTED:
      return {
        Icon: Star,
        description: t('events:rsvpInterestedDescription'),
        name: t('events:rsvpInterested'),
        testID: TestId.Event_Rsvp_Interested,
      }
    case RsvpStatus.NOT_GOING:
      return {
        Icon: X,
        description: t('events:rsvpNotGoingDescription'),
        name: t('events:rsvpNotGoing'),
        testID: TestId.Event_Rsvp_NotGoing,
      }
    default:
      return {
        Icon: CircleCheck,
        description: type.description,
        name: type.name || t('events:rsvpGoing'),
        testID: `${TestId.Event_Rsvp_GoingByRegistrationType}-${position}`,
      }
  }
}

function Option(props: OptionProps) {
  const {event, isLocked, isSelected, onPress, type} = props
  const {Icon, description, name, testID} = useLook(props)
  const color = isSelected ? NewPalette.secondary.base : NewPalette.fg
  const hasPrice = IsPaidEvent(event) && !event?.priceInCents && statusOf(type) === RsvpStatus.GOING
  return (
    <FadingPressable
      accessibilityState={{checked: isSelected, disabled: isLocked}}
      aria-checked={isSelected}
      disabled={isLocked}
      onPress={onPress}
      role="radio"
      style={[
        styles.option,
        isSelected && {borderColor: NewPalette.secondary.base},
        isLocked && styles.locked,
      ]}
      testID={testID}
    >
      <View style={styles.line}>
        <View style={styles.icon}>
          <Icon color={color} size={16} />
        </View>
        <View style={styles.texts}>
          <ZorviTypography color={color} variant="body1-medium">
            {name}
          </ZorviTypography>
          {description ? (
            <ZorviHyperlink>
              <ZorviTypography
                color={NewPalette.grey[500]}
                numberOfLines={isSelected ? undefined : 1}
                variant="body2-regular"
              >
                {description}
              </ZorviTypography>
            </ZorviHyperlink>
          ) : null}
        </View>
        {hasPrice && <Price {...props} color={color} />}
      </View>
      {type.guestSettings && <GuestTerms event={event} type={type} />}
    </FadingPressable>
  )
}

const useMoney = (event: EventRecord | null, type: ListedRegistrationType) => {
  const {i18n, t} = useTranslation()
  const currency = type.currency || event?.currency || 'usd'
  return (amount: number) =>
    amount > 0 ? CurrencyUtils.Format(amount, i18n.language, currency) : t('shared:free')
}

function Price({color, event, isSelected, ownPrice, type}: OptionProps & {color: string}) {
  const toText = useMoney(event, type)
  const listPrice = type.priceInCents ?? 0
  if (ownPrice >= listPrice) {
    return <ZorviTypography color={color}>{toText(listPrice)}</ZorviTypography>
  }
  return (
    <ZorviTypography color={color}>
      <ZorviTypography
        color={isSelected ? color : NewPalette.grey[500]}
        style={{textDecorationLine: 'line-through'}}
      >
        {toText(listPrice)}
      </ZorviTypography>
      {`\u00A0${toText(ownPrice)}`}
    </ZorviTypography>
  )
}

function GuestTerms({event, type}: Pick<OptionProps, 'event' | 'type'>) {
  const {t} = useTranslation()
  const toText = useMoney(event, type)
  const {max = 0, priceInCents = 0} = type.guestSettings ?? {}
  const room = max > 0 ? t('events:guestsCount', {count: max}) : t('events:guestsAllowed')
  const price =
    priceInCents > 0 ? t('events:guestPriceEach', {price: toText(priceInCents)}) : t('shared:free')
  return (
    <View style={styles.line}>
      <View style={styles.icon}>
        <UserPlus color={NewPalette.grey[500]} size={16} />
      </View>
      <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
        {`${room} · ${price}`}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  icon: {paddingTop: 4},
  line: {flexDirection: 'row', gap: 12},
  locked: {backgroundColor: NewPalette.grey[100]},
  option: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 8,
    padding: StyleConstants.SPACING,
  },
  options: {gap: StyleConstants.SPACING},
  sheet: {gap: StyleConstants.SPACING * 1.5, minWidth: 300, padding: StyleConstants.SPACING},
  texts: {flex: 1},
})
