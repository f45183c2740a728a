import CircleAlert from 'lucide-react-native/icons/circle-alert'
import Pencil from 'lucide-react-native/icons/pencil'
import Plus from 'lucide-react-native/icons/plus'
import Sparkles from 'lucide-react-native/icons/sparkles'
import Trash from 'lucide-react-native/icons/trash-2'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import type {EventRegistrationType} from '@/model/events/eventRecords'
import {registrationTypeName} from '@/model/events/rules/registrationTypeName'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {isolateRightToLeft} from '@/translations/rightToLeft'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ZorviSwitch} from '@/ui/choices/ZorviSwitch'
import {AnimatedRows} from '@/ui/lists/AnimatedRows'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {EventForm} from '../eventForm'
import {SectionIntro} from '../SectionIntro'
import {AddOrEditRegistrationTypeForm} from './AddOrEditRegistrationTypeForm'

type Types = EventForm['registrationTypes']

type EditEventRegistrationsProps = Pick<
  EventForm,
  'canRegisterInterested' | 'canRegisterNotGoing' | 'registrationTypes'
> & {
  absorbFees: boolean
  /** False once users may have registered. */
  canRemove: boolean
  currency: string
  /** The currency of an older event's single price, which new types get too. */
  eventCurrency?: string
  /** Empty for a new event. */
  eventId: string
  onChangeRegistrationTypes: (types: Types) => void
  onChangeCanRegisterInterested: (isOn: boolean) => void
  onChangeCanRegisterNotGoing: (isOn: boolean) => void
}

/** Removes a type and closes the gap in the order of the others. */
const removeType = (types: Types, id: string): Types => {
  const removed = types[id]?.order ?? 0
  const others = Object.entries(types).filter(([otherId]) => otherId !== id)
  return Object.fromEntries(
    others.map(([otherId, type]) => {
      const {order = 0} = type
      return [otherId, removed && order > removed ? {...type, order: order - 1} : type]
    }),
  )
}

/** Explains what opening or closing a registration type means for new registrations. */
const useRegistrationSnackbar = () => {
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  return (change: 'closed' | 'nobodyCanRegister' | 'open') => {
    const texts = {
      closed: t('events:registrationClosedSnackbar'),
      nobodyCanRegister: t('events:noActiveRegistrationTypes'),
      open: t('events:registrationOpenSnackbar'),
    }
    showSnackbar({
      Icon: change === 'nobodyCanRegister' ? CircleAlert : Sparkles,
      header: t(change === 'open' ? 'events:registrationOpen' : 'events:registrationClosed'),
      text: texts[change],
      variant: 'dark',
    })
  }
}

/** The registration types, and whether attendees can answer "interested" or "not going". */
export function EditEventRegistrations(props: EditEventRegistrationsProps) {
  const {currency, onChangeRegistrationTypes, registrationTypes: types} = props
  const dispatchSnackbar = useSnackbarDispatch()
  const logger = useLoggingService()
  const showRegistrationSnackbar = useRegistrationSnackbar()
  const {i18n, t} = useTranslation()
  /** The type being edited; '' while adding one, null while the form is closed. */
  const [editedId, setEditedId] = useState<string | null>(null)
  const listed = Object.entries(types).toSorted(
    ([, one], [, other]) => (one.order ?? 0) - (other.order ?? 0),
  )
  const save = (fields: EventRegistrationType) => {
    const {Events_Edit_RegistrationType_Added, Events_Edit_RegistrationType_Edited} = AnalyticsEvent
    logger.logEvent(
      editedId ? Events_Edit_RegistrationType_Edited : Events_Edit_RegistrationType_Added,
    )
    // Keeps fields that the form doesn't edit, such as the order.
    const storedFields = editedId ? types[editedId] : {order: listed.length + 1}
    const id = editedId || randomUuid()
    onChangeRegistrationTypes({...types, [id]: {...storedFields, ...fields}})
    setEditedId(null)
  }
  const hasOpenType = (among: Types) => Object.values(among).some(({closed}) => !closed)
  const toggleType = (id: string, isOpen: boolean) => {
    const next = {...types, [id]: {...types[id], closed: !isOpen}}
    onChangeRegistrationTypes(next)
    if (isOpen) showRegistrationSnackbar('open')
    else
      showRegistrationSnackbar(
        hasOpenType(next) || props.canRegisterInterested ? 'closed' : 'nobodyCanRegister',
      )
  }
  const toggleInterested = (isOn: boolean) => {
    props.onChangeCanRegisterInterested(isOn)
    if (hasOpenType(types)) return
    if (isOn) dispatchSnackbar({type: 'clear'})
    else showRegistrationSnackbar('nobodyCanRegister')
  }
  const priceOf = ({currency: ownCurrency, priceInCents = 0}: EventRegistrationType) =>
    priceInCents > 0
      ? CurrencyUtils.Format(priceInCents, i18n.language, ownCurrency || currency)
      : t('shared:free')
  return (
    <View style={styles.section}>
      <SectionIntro
        help={t('events:registrationHelperText')}
        title={t('events:registrationTypes')}
      />
      <AnimatedRows keyOf={([id]) => id} rows={listed}>
        {([id, type], index) => {
          const name = registrationTypeName(type.name) || t('events:rsvpGoing')
          const position = index + 1
          return (
            <Row
              description={type.description}
              isOn={!type.closed}
              name={`${isolateRightToLeft(name)} · ${priceOf(type)}`}
              onToggle={isOpen => toggleType(id, isOpen)}
              testID={`${TestId.EditEvent_RegistrationType_Toggle}-${position}`}
            >
              <RowButton
                Icon={Pencil}
                label={`${t('shared:edit')}: ${name}`}
                onPress={() => setEditedId(id)}
                testID={`${TestId.EditEvent_RegistrationType_EditButton}-${position}`}
              />
              {index > 0 && props.canRemove && (
                <RowButton
                  Icon={Trash}
                  label={`${t('shared:delete')}: ${name}`}
                  onPress={() => {
                    logger.logEvent(AnalyticsEvent.Events_Edit_RegistrationType_Removed)
                    onChangeRegistrationTypes(removeType(types, id))
                  }}
                  testID={`${TestId.EditEvent_RegistrationType_DeleteButton}-${position}`}
                />
              )}
            </Row>
          )
        }}
      </AnimatedRows>
      <Row
        description={t('events:rsvpInterestedDescription')}
        isOn={props.canRegisterInterested}
        name={t('events:rsvpInterested')}
        onToggle={toggleInterested}
        testID={TestId.EditEvent_RegistrationType_InterestedToggle}
      />
      <Row
        description={t('events:rsvpNotGoingDescription')}
        isOn={props.canRegisterNotGoing}
        name={t('events:rsvpNotGoing')}
        onToggle={props.onChangeCanRegisterNotGoing}
        testID={TestId.EditEvent_RegistrationType_NotGoingToggle}
      />
      <NewZorviButton
        IconLeft={Plus}
        label={t('events:addRegistration')}
        mode="outlined"
        onPress={() => setEditedId('')}
        size="medium"
        testID="EditEvent_AddRegistration"
      />
      <NativeModal
        closeButton
        onDismiss={() => setEditedId(null)}
        title={t('events:addRegistration')}
        visible={editedId !== null}
      >
        {editedId !== null && (
          <AddOrEditRegistrationTypeForm
            absorbFees={props.absorbFees}
            currency={currency}
            eventCurrency={props.eventCurrency}
            eventId={props.eventId}
            onSave={save}
            selectedType={
              editedId
                ? {
                    ...types[editedId],
                    id: editedId,
                    name: registrationTypeName(types[editedId]?.name),
                  }
                : null
            }
          />
        )}
      </NativeModal>
    </View>
  )
}

type RowProps = {
  children?: React.ReactNode
  description?: string
  isOn: boolean
  name: string
  onToggle: (isOn: boolean) => void
  testID: string
}

const Row = ({children, description, isOn, name, onToggle, testID}: RowProps) => (
  <View style={styles.row}>
    <View style={styles.texts}>
      {/* Hidden from screen readers, because the switch's label contains both texts. */}
      <ZorviTypography aria-hidden variant="body1-medium">
        {name}
      </ZorviTypography>
      {description ? (
        <ZorviTypography
          aria-hidden
          color={NewPalette.grey[500]}
          numberOfLines={1}
          variant="body2-regular"
        >
          {description}
        </ZorviTypography>
      ) : null}
    </View>
    {children}
    <ZorviSwitch
      accessibilityLabel={description ? `${name}, ${description}` : name}
      onChange={onToggle}
      testID={testID}
      value={isOn}
    />
  </View>
)

type RowButtonProps = {Icon: ButtonIcon; label: string; onPress: () => void; testID: string}

const RowButton = ({Icon, label, onPress, testID}: RowButtonProps) => (
  <FadingPressable
    accessibilityLabel={label}
    hitSlop={8}
    onPress={onPress}
    role="button"
    testID={testID}
  >
    <Icon color={NewPalette.grey[950]} size={20} />
  </FadingPressable>
)

const styles = StyleSheet.create({
  row: {
    alignItems: 'center',
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    flexDirection: 'row',
    gap: 12,
    padding: 12,
  },
  section: {gap: 8},
  texts: {flex: 1},
})
