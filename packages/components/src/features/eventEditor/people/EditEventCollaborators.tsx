import Search from 'lucide-react-native/icons/search'
import {useContext} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {EventCollaboratorStatus} from '@/model/events/eventRecords'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {GetCommunityLogoUrl} from '@/model/groups/profile/GetCommunityLogoUrl'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useTranslation} from '@/translations/useTranslation'
import {Squircle} from '@/ui/cards/Squircle'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {AnimatedRows} from '@/ui/lists/AnimatedRows'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import type {EventForm} from '../eventForm'
import {Hint} from '../Hint'
import {SectionIntro} from '../SectionIntro'
import {ChosenChip} from './ChosenChip'
import {EditEventCollaboratorsModal} from './EditEventCollaboratorsModal'

type Collaborators = EventForm['collaborators']

type EditEventCollaboratorsProps = {
  /** False for events that only some roles can see: these can't be co-hosted. */
  canAdd: boolean
  collaborators: Collaborators
  /** Co-hosting ends the repetition, because the other groups accept a single date. */
  endsRepetition: boolean
  /** Empty for a new event. */
  eventId: string
  onSetCollaborators: (collaborators: Collaborators) => void
}

/** The event's own group, and the groups invited to co-host it. */
export function EditEventCollaborators(props: EditEventCollaboratorsProps) {
  const {canAdd, collaborators, endsRepetition, eventId, onSetCollaborators} = props
  const {communityId} = useContext(CommunityContext)
  const logger = useLoggingService()
  const userId = useSelector(selectActiveUserId)
  const {t} = useTranslation()
  const [isOpen, open, close] = useZorviDialogState()
  const chosen = Object.keys(collaborators)

  const add = (collaborator: string) => {
    logger.logEvent(AnalyticsEvent.Events_Edit_SelectCollab, {collaborator, eventId})
    const entry = {createdBy: userId, status: EventCollaboratorStatus.NEW}
    onSetCollaborators({...collaborators, [collaborator]: entry})
  }
  const remove = (removed: string) =>
    onSetCollaborators(
      Object.fromEntries(Object.entries(collaborators).filter(([id]) => id !== removed)),
    )
  return (
    <View style={styles.field}>
      <SectionIntro
        help={t(canAdd ? 'events:groupsHelperText' : 'permissions:visibleToSelectedRoles')}
        title={t('shared:groups')}
      />
      <View style={styles.chips}>
        {communityId !== '' && <GroupChip communityId={communityId} />}
        <AnimatedRows keyOf={id => id} rows={chosen}>
          {id => <GroupChip communityId={id} onRemove={() => remove(id)} />}
        </AnimatedRows>
      </View>
      {endsRepetition && <Hint>{t('events:groupsEndRepetition')}</Hint>}
      {canAdd && (
        <NewZorviTextInput
          LeftIcon={Search}
          onPress={() => {
            Keyboard.dismiss()
            open()
          }}
          placeholder={t('events:searchGroups')}
          presentationOnly
          testID={TestId.EditEvent_SearchCollabs}
        />
      )}
      <EditEventCollaboratorsModal
        communityId={communityId}
        onAdd={add}
        onDismiss={close}
        selected={chosen}
        visible={isOpen}
      />
    </View>
  )
}

function GroupChip({communityId, onRemove}: {communityId: string; onRemove?: () => void}) {
  const profile = useCommunityProfile(communityId)
  const name = profile?.communityName ?? ''
  return (
    <ChosenChip
      name={name}
      onRemove={onRemove}
      picture={<Squircle imageUri={GetCommunityLogoUrl(profile)} label={name} size={40} />}
      testID={onRemove && `${TestId.EditEvent_Collaborator}-${communityId}`}
    />
  )
}

const styles = StyleSheet.create({
  chips: {flexDirection: 'row', flexWrap: 'wrap', gap: 8},
  field: {gap: 8},
})
