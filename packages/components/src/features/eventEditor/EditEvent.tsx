import FileText from 'lucide-react-native/icons/file-text'
import MapPin from 'lucide-react-native/icons/map-pin'
import Video from 'lucide-react-native/icons/video'
import X from 'lucide-react-native/icons/x'
import {useContext} from 'react'
import {type LayoutChangeEvent, StyleSheet, View} from 'react-native'
import {useOpenMap} from '@/features/events/useOpenMap'
import type {EventRecord} from '@/model/events/eventRecords'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {describePlace} from '@/model/events/rules/describePlace'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {LocationSelector} from '@/ui/location/LocationSelector'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {EventCover, type ImageSrcType} from './cover/EventCover'
import type {PendingCover} from './cover/usePendingCover'
import {EditEventPriorityAccess} from './EditEventPriorityAccess'
import {type EventForm, EventPermissionKey} from './eventForm'
import {EditEventPayments} from './payments/EditEventPayments'
import {EditEventTickets} from './payments/EditEventTickets'
import type {PaymentTermsProps} from './payments/paymentTerms'
import {EditEventCollaborators} from './people/EditEventCollaborators'
import {EditEventHosts} from './people/EditEventHosts'
import {EditEventPermissions} from './people/EditEventPermissions'
import {EditEventRegistrations} from './registrations/EditEventRegistrations'
import {
  EditEventAttendeeQuestions,
  EditEventRepeat,
  EditEventWaitlist,
} from './registrations/registrationSettings'
import {EventDateTime} from './times/EventDateTime'

type EditEventProps = {
  currency: string
  /** The stored event; null for a new one. */
  edited: EventRecord | null
  isManualApproval: boolean
  onCoverSource: (source: ImageSrcType) => void
  onPendingCover: (pendingCover: PendingCover) => void
  /** Reports a field's vertical offset, for scrolling to errors. */
  onFieldLayout: (field: keyof EventForm, top: number) => void
  /** Saves the draft before the user leaves the app to link a Stripe account. */
  resolveOAuthMetadata: PaymentTermsProps['resolveOAuthMetadata']
  setValue: <Field extends keyof EventForm>(field: Field, value: EventForm[Field]) => void
  values: EventForm
}

const maxNameLength = 64
const maxTextLength = 4000

/** All fields of the event form. */
export function EditEvent(props: EditEventProps) {
  const {currency, edited, onFieldLayout, setValue, values} = props
  const {communityId} = useContext(CommunityContext)
  const {t} = useTranslation()
  const showSnackbar = useShowSnackbar()
  const eventId = edited?.eventId ?? ''
  const hasCollaborators = Object.keys(values.collaborators).length > 0
  const reportOffset = (field: keyof EventForm) => ({
    onLayout: ({nativeEvent}: LayoutChangeEvent) => onFieldLayout(field, nativeEvent.layout.y),
  })
  const changeVisibility = (visibility: EventForm['visibility']) => {
    setValue('visibility', visibility)
    if (visibility.key === values.visibility.key || !hasCollaborators) return
    // The other groups were invited under the previous visibility.
    setValue('collaborators', {})
    showSnackbar({text: t('events:groupsRemoved'), variant: 'dark'})
  }
  return (
    <View style={styles.form}>
      <EventCover
        eventId={eventId}
        image={values.image}
        onChange={image => setValue('image', image)}
        onSource={props.onCoverSource}
        onPendingCover={props.onPendingCover}
      />
      <View {...reportOffset('name')}>
        <NewZorviTextInput
          label={t('events:name')}
          maxLength={maxNameLength}
          onChangeText={name => setValue('name', name)}
          placeholder={t('events:namePlaceholder')}
          returnKeyType="next"
          testID={TestId.EditEvent_NameField}
          value={values.name}
        />
      </View>
      <View {...reportOffset('times')}>
        <EventDateTime onChange={times => setValue('times', times)} times={values.times} />
      </View>
      <LocationFields {...props} />
      <View {...reportOffset('video')}>
        <NewZorviTextInput
          LeftIcon={Video}
          autoCapitalize="none"
          inputMode="url"
          label={t('events:videoLink')}
          maxLength={maxTextLength}
          onChangeText={video => setValue('video', video)}
          placeholder={t('events:videoLinkPlaceholder')}
          returnKeyType="next"
          testID="EditEvent_VideoLink"
          value={values.video}
        />
      </View>
      <View {...reportOffset('notes')}>
        <NewZorviTextInput
          label={t('shared:description')}
          maxHeight={240}
          multiline
          onChangeText={notes => setValue('notes', notes)}
          placeholder={t('events:descriptionPlaceholder')}
          value={values.notes}
        />
      </View>
      <EditEventRegistrations
        absorbFees={values.absorbFees}
        canRegisterInterested={values.canRegisterInterested}
        canRegisterNotGoing={values.canRegisterNotGoing}
        canRemove={!edited || edited.isDraft === true}
        currency={currency}
        eventCurrency={edited?.priceInCents ? currency : undefined}
        eventId={eventId}
        onChangeRegistrationTypes={types => setValue('registrationTypes', types)}
        onChangeCanRegisterInterested={isOn => setValue('canRegisterInterested', isOn)}
        onChangeCanRegisterNotGoing={isOn => setValue('canRegisterNotGoing', isOn)}
        registrationTypes={values.registrationTypes}
      />
      <HorizontalSeparator />
      {communityId !== '' && !hasCollaborators && (
        <EditEventRepeat
          onChange={weeks => setValue('recurrenceInterval', weeks)}
          value={values.recurrenceInterval}
        />
      )}
      <EditEventAttendeeQuestions
        eventId={eventId}
        onChange={question => setValue('question', question)}
        value={values.question}
      />
      <View {...reportOffset('attendanceCapacity')}>
        <EditEventWaitlist
          onChange={limit => setValue('attendanceCapacity', limit)}
          value={values.attendanceCapacity}
        />
      </View>
      <EditEventPriorityAccess
        onChange={access => setValue('priorityAccess', access)}
        recurrenceInterval={hasCollaborators ? 0 : values.recurrenceInterval}
        value={values.priorityAccess}
      />
      {communityId !== '' && (
        <View {...reportOffset('visibility')} style={styles.part}>
          <HorizontalSeparator />
          <EditEventPermissions
            hasCollaborators={hasCollaborators}
            isManualApproval={props.isManualApproval}
            onSignUp={isRequired => setValue('requiresCommunitySignUp', isRequired)}
            onVisibility={changeVisibility}
            requiresCommunitySignUp={values.requiresCommunitySignUp}
            visibility={values.visibility}
          />
        </View>
      )}
      <HorizontalSeparator />
      <EditEventHosts
        hostUserIds={values.hostUserIds}
        onChange={hostUserIds => setValue('hostUserIds', hostUserIds)}
      />
      <HorizontalSeparator />
      <EditEventCollaborators
        canAdd={values.visibility.key !== EventPermissionKey.ROLE_RESTRICTED}
        collaborators={values.collaborators}
        endsRepetition={hasCollaborators && values.recurrenceInterval > 0}
        eventId={eventId}
        onSetCollaborators={collaborators => setValue('collaborators', collaborators)}
      />
      <View {...reportOffset('priceInCents')}>
        <PaymentFields {...props} />
      </View>
    </View>
  )
}

/** Payment settings, for group admins only. */
function PaymentFields(props: EditEventProps) {
  const {currency, edited, setValue, values} = props
  const {communityId} = useContext(CommunityContext)
  const isAdmin = useHasRolePermission({communityId, permission: 'admin'})
  // Events from before registration types have a single price. Its field stays visible while it is being
  // edited.
  const hasSinglePrice = values.priceInCents > 0 || (!edited?.isDraft && !!edited?.priceInCents)
  if (!communityId || !isAdmin || (!hasSinglePrice && !IsPaidEvent(values))) return null
  const terms = {
    absorbFees: values.absorbFees,
    billingCutoff: values.billingCutoffHours,
    currency,
    isLocked: !!edited && !edited.isDraft && IsPaidEvent(edited),
    onChangeAbsorbFees: (isOn: boolean) => setValue('absorbFees', isOn),
    onChangeBillingCutoff: (hours: number) => setValue('billingCutoffHours', hours),
    resolveOAuthMetadata: props.resolveOAuthMetadata,
    times: values.times,
  }
  return (
    <View style={styles.part}>
      <HorizontalSeparator />
      {hasSinglePrice ? (
        <EditEventTickets
          {...terms}
          onChangePrice={price => setValue('priceInCents', price)}
          priceInCents={values.priceInCents}
        />
      ) : (
        <EditEventPayments {...terms} registrationTypes={values.registrationTypes} />
      )}
    </View>
  )
}

function LocationFields({edited, setValue, values}: EditEventProps) {
  const {t} = useTranslation()
  const {location, locationData} = values
  const openMap = useOpenMap({eventId: edited?.eventId, locationData})
  const place = describePlace({location, locationData})
  return (
    <View style={styles.place}>
      <ZorviTypography variant="body1-medium">{t('shared:location')}</ZorviTypography>
      <View style={styles.pick}>
        <View style={styles.picker}>
          <LocationSelector
            placeholder={t('groupDiscovery:searchByLocation')}
            renderButton={
              <View style={styles.pickedPlace}>
                <MapPin color={NewPalette.fg} size={16} />
                <ZorviTypography
                  color={locationData ? NewPalette.fg : NewPalette.grey[500]}
                  numberOfLines={1}
                  style={styles.picker}
                >
                  {locationData?.label || t('events:locationPlaceholder')}
                </ZorviTypography>
              </View>
            }
            setLocation={place => setValue('locationData', place)}
            testID={TestId.EditEvent_LocationSelector}
          />
        </View>
        {locationData && (
          <FadingPressable
            accessibilityLabel={t('shared:delete')}
            hitSlop={10}
            onPress={() => setValue('locationData', null)}
            role="button"
          >
            <X color={NewPalette.fg} size={20} />
          </FadingPressable>
        )}
      </View>
      <NewZorviTextInput
        LeftIcon={FileText}
        accessibilityLabel={t('events:locationTextPlaceholder')}
        maxLength={maxTextLength}
        onChangeText={text => setValue('location', text)}
        placeholder={t('events:locationTextPlaceholder')}
        returnKeyType="next"
        testID="EditEvent_LocationText"
        value={location}
      />
      {place !== '' && (
        <ZorviTypography
          onPress={openMap}
          role={openMap && 'link'}
          style={openMap && TextStyles.link}
          testID={TestId.EditEvent_LocationLink}
          variant="body2-regular"
        >
          {place}
        </ZorviTypography>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  form: {gap: StyleConstants.SPACING * 1.5},
  part: {gap: StyleConstants.SPACING * 1.5},
  pick: {alignItems: 'center', flexDirection: 'row', gap: 12},
  pickedPlace: {
    alignItems: 'center',
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    flexDirection: 'row',
    gap: 8,
    minHeight: 48,
    paddingHorizontal: 12,
  },
  picker: {flex: 1},
  place: {gap: 8},
})
