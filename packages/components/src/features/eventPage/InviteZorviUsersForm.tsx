import Sparkles from 'lucide-react-native/icons/sparkles'
import TriangleAlert from 'lucide-react-native/icons/triangle-alert'
import X from 'lucide-react-native/icons/x'
import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {UserProfileChip} from '@/features/members/picker/UserProfileChip'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {useApiCreateMutation} from '@/model/data/calls/apiQueries'
import {refusalKey} from '@/model/data/calls/refusals'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import type {EventRecord} from '@/model/events/eventRecords'
import {useEventAttendance} from '@/model/events/openEvent/useEventAttendance'
import {useMyContactsByNameQuery} from '@/model/invites/contacts/useMyContactsByNameQuery'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NothingFound} from '@/ui/layout/notes/NothingFound'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {AnimatedRows} from '@/ui/lists/AnimatedRows'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useIfStillOpen, useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type Person = {fullName?: string; profilePhotoUri?: string; userId: string}

type InviteZorviUsersFormProps = {event: EventRecord; onDismiss: () => void; visible: boolean}

/** Invites other users to a personal event. */
export function InviteZorviUsersForm({event, onDismiss, visible}: InviteZorviUsersFormProps) {
  const {t} = useTranslation()
  return (
    <NativeModal
      closeButton
      onDismiss={onDismiss}
      title={t('invites:connectionsPrompt')}
      visible={visible}
    >
      {visible && <Form event={event} onDismiss={onDismiss} />}
    </NativeModal>
  )
}

/** Attendees of the event that this one was duplicated from, except those already invited. */
const usePreviousAttendees = ({duplicateFromEventId = '', eventId = ''}: EventRecord): Person[] => {
  const userId = useSelector(selectActiveUserId)
  const invited = useEventAttendance(eventId)
  const previousAttendance = useEventAttendance(duplicateFromEventId)
  if (!duplicateFromEventId) return []
  return Object.entries(previousAttendance ?? {})
    .filter(([id]) => id !== userId && !invited?.[id])
    .map(([id, {fullName, profilePhotoUrl}]) => ({
      fullName,
      profilePhotoUri: profilePhotoUrl,
      userId: id,
    }))
}

const useSendInvites = (eventId: string, onSent: () => void) => {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const invited = useEventAttendance(eventId)
  const {isPending, mutate} = useApiCreateMutation<
    unknown,
    {eventId: string; type: 'eventInvites'; userIds: string[]}
  >({
    networkMode: 'always',
    onError: error => {
      logger.logError(error, 'failed to send user invites to event', {eventId})
      showSnackbar({
        Icon: TriangleAlert,
        text: t(refusalKey(error) ?? 'shared:contactToSupport'),
        variant: 'dark',
      })
    },
    onSuccess: (_, {userIds}) => {
      onSent()
      const text = t('invites:invitesSent', {count: userIds.length})
      showSnackbar({Icon: Sparkles, text, variant: 'dark'})
    },
  })
  /** Skips users who are already invited. */
  const send = (userIds: string[]) => {
    const notInvited = userIds.filter(userId => !invited?.[userId])
    if (notInvited.length > 0) return mutate({eventId, type: 'eventInvites', userIds: notInvited})
    onSent()
    showSnackbar({text: t('invites:alreadyInvited'), variant: 'dark'})
  }
  return {isPending, send}
}

function Form({event, onDismiss}: Omit<InviteZorviUsersFormProps, 'visible'>) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [chosen, setChosen] = useState<readonly Person[]>([])
  const [text, setText] = useState('')
  const {data} = useMyContactsByNameQuery({context: 'invites', query: text})
  const previousAttendees = usePreviousAttendees(event)
  const {isPending, send} = useSendInvites(event.eventId ?? '', useIfStillOpen(onDismiss))
  useMarkSending(isPending)
  useEffect(() => {
    void WarmUpFunction('events-sendEventUserInvites', logger)
  }, [logger])

  const isChosen = (userId: string) => chosen.some(person => person.userId === userId)
  const found = (data?.users ?? []).flatMap(({userId, ...person}) =>
    userId ? {...person, userId} : [],
  )
  const people = (text ? found : previousAttendees).filter(({userId}) => !isChosen(userId))
  return (
    <>
      <LeaveGuard hasUnsavedChanges={!isPending && chosen.length > 0} isSaving={false} />
      <View style={styles.head}>
        <NewZorviTextInput
          RightComponent={
            text !== '' && (
              <FadingPressable
                accessibilityLabel={t('shared:close')}
                hitSlop={10}
                onPress={() => setText('')}
                role="button"
              >
                <X color={NewPalette.fg} size={20} />
              </FadingPressable>
            )
          }
          accessibilityLabel={t('invites:connectionsPlaceholder')}
          autoCorrect={false}
          autoFocus
          onChangeText={setText}
          placeholder={t('invites:connectionsPlaceholder')}
          testID={TestId.InviteZorviUsers_SearchInput}
          value={text}
        />
        {chosen.length > 0 && (
          <View style={styles.chips}>
            <AnimatedRows keyOf={({userId}) => userId} rows={chosen}>
              {({fullName, profilePhotoUri, userId}) => (
                <UserProfileChip
                  fullName={fullName}
                  onClose={() => setChosen(chosen.filter(person => person.userId !== userId))}
                  photoUrl={profilePhotoUri}
                  userId={userId}
                />
              )}
            </AnimatedRows>
          </View>
        )}
      </View>
      <KeyboardAwareList
        ListEmptyComponent={
          text !== '' && data?.query === text && found.length === 0 ? (
            <NothingFound query={text} />
          ) : undefined
        }
        ListHeaderComponent={
          text === '' && people.length > 0 ? (
            <View style={styles.suggestions}>
              <ZorviTypography role="heading" variant="body1-semibold">
                {t('shared:suggestions')}
              </ZorviTypography>
              <NewZorviButton
                label={t('shared:selectAll')}
                mode="text"
                onPress={() => setChosen([...chosen, ...people])}
                size="small"
              />
            </View>
          ) : undefined
        }
        contentContainerStyle={styles.list}
        data={people}
        hasBottomBar
        keyExtractor={({userId}) => userId}
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="handled"
        renderItem={({index, item}) => (
          <MemberListItemCompact
            fullName={item.fullName}
            onPress={() => {
              setChosen([...chosen, item])
              setText('')
            }}
            photoUrl={item.profilePhotoUri}
            testID={`${TestId.InviteZorviUsers_SearchResult}-${index + 1}`}
            userId={item.userId}
          />
        )}
      />
      <StickyBottomView style={styles.bar}>
        <NewZorviButton
          busy={isPending}
          disabled={chosen.length === 0}
          label={t(chosen.length === 1 ? 'invites:sendInvite' : 'invites:sendInvites')}
          onPress={() => send(chosen.map(({userId}) => userId))}
          size="medium"
          style={styles.send}
          testID={TestId.InviteZorviUsers_SendInvites}
        />
      </StickyBottomView>
    </>
  )
}

const styles = StyleSheet.create({
  // Below the list instead of on top of it, so that it doesn't cover the last row.
  bar: {position: 'relative'},
  chips: {flexDirection: 'row', flexWrap: 'wrap'},
  head: {gap: 12, padding: StyleConstants.SPACING, paddingBottom: 0},
  list: {gap: 8, padding: StyleConstants.SPACING},
  send: {margin: StyleConstants.SPACING},
  suggestions: {alignItems: 'center', flexDirection: 'row', justifyContent: 'space-between'},
})
