import {useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {
  selectNewGroupIds,
  selectPersonalInviteIds,
} from '@/model/auth/settings/userSettingsSelectors'
import {shownInvites, useIsInviteShown} from '@/model/invites/shownInvites'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {MINUTE} from '@/model/time/durations'
import {useHasUnsavedForm} from '@/ui/forms/unsavedForms'
import {useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'
import {PersonalInviteModal} from './PersonalInviteModal'
import {RecentlyJoinedGroupModal} from './RecentlyJoinedGroupModal'

type Celebration = {id: string; kind: 'invite' | 'newGroup'}

/** After the user opens a celebrated invitation or group, no others are shown for this long. */
const pauseAfterOpening = 5 * MINUTE

const celebratedIds = new Set<string>()

/** Celebrates new invitations and memberships while no overlay or unsaved form is open. */
export function NewGroupCongratulationsModal() {
  const navigation = useZorviNavigation()
  const inviteIds = useSelector(selectPersonalInviteIds)
  const groupIds = useSelector(selectNewGroupIds)
  const isBusy = [useHasOpenOverlay(), useHasUnsavedForm()].some(Boolean)
  const [shown, setShown] = useState<Celebration | null>(null)
  // The group's page may open the same invitation at the same time.
  const isOpened = useIsInviteShown(shown?.id ?? '')
  const [isClosing, setIsClosing] = useState(false)
  const [isSuppressed, setIsSuppressed] = useState(false)

  /** Invitations come first. Each is celebrated once per session. */
  const findNext = (): Celebration | null => {
    const inviteId = inviteIds.find(id => !shownInvites.has(id) && !celebratedIds.has(id))
    if (inviteId) return {id: inviteId, kind: 'invite'}
    const groupId = groupIds.find(id => !celebratedIds.has(id))
    return groupId ? {id: groupId, kind: 'newGroup'} : null
  }
  const next = shown || isSuppressed || isBusy ? null : findNext()
  if (next) {
    setShown(next)
    setIsClosing(false)
  }

  useEffect(() => {
    if (shown) celebratedIds.add(shown.id)
  }, [shown])

  useEffect(() => {
    if (!isSuppressed) return undefined
    const timer = setTimeout(() => setIsSuppressed(false), pauseAfterOpening)
    return () => clearTimeout(timer)
  }, [isSuppressed])

  if (!shown) return null
  const {id, kind} = shown
  const openCelebrated = () => {
    setIsSuppressed(true)
    setIsClosing(true)
    if (kind === 'invite') navigation.goToDeepLink(ZorviLinks.PersonalInviteScreen(id))
    else setTimeout(() => navigation.goToGroup_Members(id), 100)
  }
  const celebration = {
    onClosed: () => setShown(null),
    onDismiss: () => setIsClosing(true),
    onPress: openCelebrated,
    // Hidden when the invitation is answered elsewhere, or the user signs out.
    visible: !isClosing && !isOpened && (kind === 'invite' ? inviteIds : groupIds).includes(id),
  }
  return kind === 'invite' ? (
    <PersonalInviteModal {...celebration} inviteId={id} key={id} />
  ) : (
    <RecentlyJoinedGroupModal {...celebration} communityId={id} key={id} />
  )
}
