import CircleCheck from 'lucide-react-native/icons/circle-check'
import Star from 'lucide-react-native/icons/star'
import UserPlus from 'lucide-react-native/icons/user-plus'
import X from 'lucide-react-native/icons/x'
import {StyleSheet, View} from 'react-native'
import {
  type EventRecord,
  type ListedRegistrationType,
  RsvpStatus,
} from '@/model/events/eventRecords'
import {EventGuestPrice, IsPaidEvent} from '@/model/events/rules/eventPrices'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {useTranslation} from '@/translations/useTranslation'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviHyperlink} from '@/ui/text/ZorviHyperlink'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Registration types without a status mean attending. */
export const getGoingStatus = ({goingStatus = RsvpStatus.GOING}: ListedRegistrationType) =>
  goingStatus

type OptionProps = {
  event: EventRecord | null
  /** No places are left. */
  isFull: boolean
  isLocked: boolean
  isSelected: boolean
  onPress: () => void
  ownPrice: number
  position: number
  type: ListedRegistrationType
}

const useOptionContent = ({position, type}: OptionProps) => {
  const {t} = useTranslation()
  switch (getGoingStatus(type)) {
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

/** An RSVP option, with its price and guest limit. */
export function RsvpOption(props: OptionProps) {
  const {event, isFull, isSelected, onPress, type} = props
  const isLocked = props.isLocked || isFull
  const {t} = useTranslation()
  const {Icon, description, name, testID} = useOptionContent(props)
  const color = isSelected ? NewPalette.secondary.base : NewPalette.fg
  const hasPrice =
    IsPaidEvent(event) && !event?.priceInCents && getGoingStatus(type) === RsvpStatus.GOING
  return (
    <ChoicePressable
      disabled={isLocked}
      isChosen={isSelected}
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
          {isFull && (
            <ZorviTypography variant="body2-medium">
              {t('groupDiscovery:currentlyFull')}
            </ZorviTypography>
          )}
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
    </ChoicePressable>
  )
}

const usePriceFormat = (event: EventRecord | null, type: ListedRegistrationType) => {
  const {i18n, t} = useTranslation()
  const currency = type.currency || event?.currency || 'usd'
  return (amount: number) =>
    amount > 0 ? CurrencyUtils.Format(amount, i18n.language, currency) : t('shared:free')
}

function Price({color, event, isSelected, ownPrice, type}: OptionProps & {color: string}) {
  const formatPrice = usePriceFormat(event, type)
  const listPrice = type.priceInCents ?? 0
  if (ownPrice >= listPrice) {
    return <ZorviTypography color={color}>{formatPrice(listPrice)}</ZorviTypography>
  }
  return (
    <ZorviTypography color={color}>
      <ZorviTypography
        color={isSelected ? color : NewPalette.grey[500]}
        style={{textDecorationLine: 'line-through'}}
      >
        {formatPrice(listPrice)}
      </ZorviTypography>
      {`\u00A0${formatPrice(ownPrice)}`}
    </ZorviTypography>
  )
}

function GuestTerms({event, type}: Pick<OptionProps, 'event' | 'type'>) {
  const {t} = useTranslation()
  const formatPrice = usePriceFormat(event, type)
  const max = type.guestSettings?.max ?? 0
  const guestLimit = max > 0 ? t('events:guestsCount', {count: max}) : t('events:guestsAllowed')
  const priceInCents = EventGuestPrice({event, registrationTypeId: type.id})
  const price =
    priceInCents > 0
      ? t('events:guestPriceEach', {price: formatPrice(priceInCents)})
      : t('shared:free')
  return (
    <View style={styles.line}>
      <View style={styles.icon}>
        <UserPlus color={NewPalette.grey[500]} size={16} />
      </View>
      <ZorviTypography color={NewPalette.grey[500]} style={styles.texts} variant="body2-regular">
        {`${guestLimit} · ${price}`}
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
  texts: {flex: 1},
})
