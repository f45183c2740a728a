import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  type EventRecord,
  type ListedRegistrationType,
  RsvpStatus,
} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventRegistrationTypesQuery} from '@/model/events/queries/useEventRegistrationTypesQuery'
import {useWaitlistState} from '@/model/events/useWaitlistState'
import {useTranslation} from '@/translations/useTranslation'
import {StepIntro} from '@/ui/flow/StepIntro'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {RsvpOption, getGoingStatus} from './RsvpOption'

type RsvpOptionsMenuProps = {
  activeUserRegistrationTypeId?: string
  /** With "eventRegistrationFlow" the options are part of the page, otherwise they open in a sheet. */
  context: string
  /** Changes another attendee's RSVP: shows list prices, and no payment locks it. */
  forAttendee?: boolean
  onDismiss?: () => void
  onSelect: (status: RsvpStatus, registrationTypeId: string) => void
  /** False shows only options for attending. */
  showNotGoingOptions?: boolean
  visible: boolean
}

type PureRsvpOptionsMenuProps = RsvpOptionsMenuProps & {
  event: EventRecord | null
  /** Shown without being selectable. */
  fullTypes: readonly ListedRegistrationType[]
  hasAlreadyPaid: boolean
  isWaitlisted: boolean
  registrationTypes: readonly ListedRegistrationType[]
  showWaitlist: boolean
  /** The prices for this user. */
  userSpecificPriceInCentsByRegistrationType: readonly ListedRegistrationType[]
  waitlistPosition: number
}

/** The RSVP options of an event. */
export function RsvpOptionsMenu(props: RsvpOptionsMenuProps) {
  const [state] = useContext(ActiveEventContext)
  const {event, fullTypes, hasAlreadyPaid, registrationTypes} = state
  const userId = useSelector(selectActiveUserId)
  const {isWaitlisted, showWaitlist, waitlist, waitlistPosition} = useWaitlistState({event, userId})
  const isOwn = !props.forAttendee
  // Users who can't see the attendees only get the number of places.
  const {data: types} = useEventRegistrationTypesQuery(state.eventId)
  const isFull = !waitlist && types?.queue?.placesLeft === 0
  return (
    <PureRsvpOptionsMenu
      {...props}
      event={event}
      fullTypes={isOwn ? fullTypes : []}
      hasAlreadyPaid={isOwn && hasAlreadyPaid}
      isWaitlisted={isOwn && isWaitlisted}
      registrationTypes={registrationTypes}
      showWaitlist={isOwn && (showWaitlist || isFull)}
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

function Options(props: PureRsvpOptionsMenuProps) {
  const {fullTypes, isWaitlisted, onDismiss, onSelect, registrationTypes, waitlistPosition} = props
  const {t} = useTranslation()
  const isGoing = (type: ListedRegistrationType) => getGoingStatus(type) === RsvpStatus.GOING
  const canAttend = registrationTypes.some(isGoing)
  const options = [
    ...registrationTypes.filter(isGoing),
    ...fullTypes,
    ...registrationTypes.filter(type => !isGoing(type)),
  ]
    .map((type, index) => ({position: index + 1, type}))
    .filter(({type}) => (props.showNotGoingOptions ?? true) || isGoing(type))
  const waitlistNote = () => {
    if (isWaitlisted && waitlistPosition > 0) {
      return t('events:onWaitlistCount', {count: waitlistPosition})
    }
    return t(canAttend ? 'events:fullButWaitlist' : 'events:registrationIsClosed')
  }
  return (
    <View aria-label={t('events:selectRegistration')} role="radiogroup" style={styles.options}>
      {props.showWaitlist && (
        <ZorviTypography variant="body1-semibold">{waitlistNote()}</ZorviTypography>
      )}
      {options.map(({position, type}) => (
        <RsvpOption
          event={props.event}
          isFull={fullTypes.includes(type)}
          isLocked={props.hasAlreadyPaid}
          isSelected={type.id === props.activeUserRegistrationTypeId}
          key={type.id}
          onPress={() => {
            if (props.context !== 'eventRegistrationFlow') onDismiss?.()
            onSelect(getGoingStatus(type), type.id)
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

const styles = StyleSheet.create({
  options: {gap: StyleConstants.SPACING},
  sheet: {gap: StyleConstants.SPACING * 1.5, minWidth: 300, padding: StyleConstants.SPACING},
})
