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

/** Plans a new event, copies one, or changes one that stands. */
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
    // What a co-host changes meanwhile shows where nobody has typed.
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
        // What was planned here may be stored without leaving the editor: a reload goes on with it.
        onDraft={draftId => navigation.setParams({eventId: draftId, isDuplicating: false})}
        onRetry={error && !isFetching ? () => void refetch() : undefined}
      />
    </CommunityContextProvider>
  )
}

/** What a new event proposes comes from its group: the form waits for it, and then stays. */
function InternalEditEventScreen({
  isGone,
  isMissing,
  onRetry,
  ...editor
}: EventEditorProps & {isGone: boolean; isMissing: boolean; onRetry?: () => void}) {
  const {communityId, communityProfile} = useContext(CommunityContext)
  const isReady = !isMissing && (!communityId || communityProfile !== null)
  if (isReady) return <EditorForHosts {...editor} />
  const waiting = onRetry ? <RetryNote onRetry={onRetry} /> : <LoadingScreen />
  return <InPlaceOfEditor>{isGone ? <DeletedNote /> : waiting}</InPlaceOfEditor>
}

function EditorForHosts(editor: EventEditorProps) {
  const {event, isDuplicating} = editor
  const {communityId} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  const mayEdit = useUserCanEditEvent({communityId, event, userId})
  const mayPlan = useHasRolePermission({communityId, permission: 'eventsCreate'}) || !communityId
  const refusal = usePermissionGate(communityId, event && !isDuplicating ? mayEdit : mayPlan)
  return refusal ? <InPlaceOfEditor>{refusal}</InPlaceOfEditor> : <EventEditor {...editor} />
}

const InPlaceOfEditor = ({children}: {children: ReactNode}) => (
  <View style={SharedStyles.screenContainer}>
    <MobileHeader left={<BackButton testID={TestId.EditEvent_Back} />} />
    {children}
  </View>
)
