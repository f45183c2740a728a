import {useNavigation, useRoute} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import {type ReactNode, useContext, useEffect} from 'react'
import {View} from 'react-native'
import {useSelector} from 'react-redux'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {usePermissionGate} from '@/features/roles/usePermissionGate'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {isEventGone, useEventQuery} from '@/model/events/queries/useEventQuery'
import {useUserCanEditEvent} from '@/model/events/useUserCanEditEvent'
import {CommunityContext} from '@/model/groups/CommunityContext'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {DeletedNote} from '@/ui/layout/notes/DeletedNote'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {TestId} from '@/ui/testIds/TestId'
import {EventEditor, type EventEditorProps} from './EventEditor'

/** The editor for new, duplicated and existing events. */
export function EditEventScreen() {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const navigation = useNavigation()
  const {params = {}} = useRoute<RouteOf<'EditEventScreen'>>()
  const {eventId = ''} = params
  const {data, error, isFetching, refetch} = useEventQuery(eventId)
  const event = data?.event ?? null
  const isStored = event !== null
  useEffect(() => {
    // Live updates by co-hosts appear in the fields that the user hasn't edited.
    if (isStored) dispatch(EventsFirebase.AttachEventListener(eventId, queryClient))
  }, [dispatch, eventId, isStored, queryClient])
  const groupId = event ? (event.communityId ?? '') : (params.communityId ?? '')
  return (
    <CommunityContextProvider communityId={groupId}>
      <InternalEditEventScreen
        dateTimestamp={params.dateTimestamp ?? 0}
        event={event}
        isDuplicating={params.isDuplicating ?? false}
        isGone={isEventGone(error)}
        isMissing={eventId !== '' && !event}
        key={eventId}
        // The new event was saved as a draft: a reload of the page opens that draft.
        onDraft={draftId => navigation.setParams({eventId: draftId, isDuplicating: false})}
        onRetry={error && !isFetching ? () => void refetch() : undefined}
      />
    </CommunityContextProvider>
  )
}

/** The defaults of a new event depend on the group's profile, so the form waits for it. */
function InternalEditEventScreen({
  isGone,
  isMissing,
  onRetry,
  ...editor
}: EventEditorProps & {isGone: boolean; isMissing: boolean; onRetry?: () => void}) {
  const {communityId, communityProfile} = useContext(CommunityContext)
  const isReady = !isMissing && (!communityId || communityProfile !== null)
  if (isReady) return <EditorWithPermissionCheck {...editor} />
  const loadingContent = onRetry ? <RetryNote onRetry={onRetry} /> : <LoadingScreen />
  return <EditorPlaceholder>{isGone ? <DeletedNote /> : loadingContent}</EditorPlaceholder>
}

function EditorWithPermissionCheck(editor: EventEditorProps) {
  const {event, isDuplicating} = editor
  const {communityId} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  const canEdit = useUserCanEditEvent({communityId, event, userId})
  const canCreate = useHasRolePermission({communityId, permission: 'eventsCreate'}) || !communityId
  const permissionGate = usePermissionGate(
    communityId,
    event && !isDuplicating ? canEdit : canCreate,
  )
  return permissionGate ? (
    <EditorPlaceholder>{permissionGate}</EditorPlaceholder>
  ) : (
    <EventEditor {...editor} />
  )
}

const EditorPlaceholder = ({children}: {children: ReactNode}) => (
  <View style={SharedStyles.screenContainer}>
    <MobileHeader left={<BackButton testID={TestId.EditEvent_Back} />} />
    {children}
  </View>
)
