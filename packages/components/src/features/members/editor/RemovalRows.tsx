import Ban from 'lucide-react-native/icons/ban'
import LogOut from 'lucide-react-native/icons/log-out'
import {use, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {SelectedUserChanged} from '@/model/auth/profiles/userProfilesActions'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {refusalKey} from '@/model/data/calls/refusals'
import {selectCommunityMember, selectCommunityMetadata} from '@/model/groups/communitiesSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import {navigatorRef} from '@/model/navigation/RootNavigation'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {ZorviTextListItem} from '@/ui/lists/ZorviTextListItem'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {useIfStillOpen, useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {TestId} from '@/ui/testIds/TestId'

type Removal = 'ban' | 'remove'
type RemovalRowsProps = {memberId: string; onDismiss: () => void}

/** Lets an admin ban another member or remove them from the group. */
export function RemovalRows({memberId, onDismiss}: RemovalRowsProps) {
  const {t} = useTranslation()
  const activeUserId = useSelector(selectActiveUserId)
  const {communityId} = use(CommunityContext)
  const groupName = useSelector(selectCommunityMetadata)[communityId]?.name ?? ''
  const fullName = useUserProfile(memberId)?.fullName ?? ''
  const {pendingRemoval, remove} = useRemoval(memberId, onDismiss)
  const [confirming, setConfirming] = useState<Removal | null>(null)
  if (memberId === activeUserId) return null

  const danger = NewPalette.error.base
  const renderDialog = (removal: Removal, label: string, title: string, body: string) => (
    <ZorviDialog
      actions={[
        {label: t('shared:cancel')},
        {color: danger, label, onPress: () => remove(removal)},
      ]}
      body={body}
      onDismiss={() => setConfirming(null)}
      title={title}
      visible={confirming === removal}
    />
  )
  return (
    <>
      <HorizontalSeparator size={0} />
      <ZorviTextListItem
        Icon={Ban}
        busy={pendingRemoval === 'ban'}
        color={danger}
        onPress={pendingRemoval ? undefined : () => setConfirming('ban')}
        testID={TestId.ManageMember_Ban}
        title={t('members:banMember')}
      />
      <HorizontalSeparator size={0} />
      <ZorviTextListItem
        Icon={LogOut}
        busy={pendingRemoval === 'remove'}
        color={danger}
        onPress={pendingRemoval ? undefined : () => setConfirming('remove')}
        testID={TestId.ManageMember_Remove}
        title={t('members:removeMember')}
      />
      <HorizontalSeparator size={0} />
      {renderDialog(
        'ban',
        t('members:ban'),
        fullName ? t('members:banTitle', {name: fullName}) : t('members:banTitleUnnamed'),
        t('members:banBody', {communityName: groupName}),
      )}
      {renderDialog(
        'remove',
        t('members:remove'),
        fullName ? t('members:removeTitle', {name: fullName}) : t('members:removeTitleUnnamed'),
        t('members:removeBody', {communityName: groupName}),
      )}
    </>
  )
}

const useRemoval = (memberId: string, onDismiss: () => void) => {
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const dispatchSnackbar = useSnackbarDispatch()
  const showSnackbar = useShowSnackbar()
  const {communityId} = use(CommunityContext)
  const joinTimestamp = useSelector(
    (state: RootState) => selectCommunityMember(state, communityId, memberId)?.joinTimestamp,
  )
  const [pendingRemoval, setPendingRemoval] = useState<Removal | null>(null)
  useMarkSending(pendingRemoval !== null)
  const closeIfOpen = useIfStillOpen(onDismiss)

  const leaveProfile = (profileKey: string | undefined) => {
    dispatch(SelectedUserChanged(''))
    closeIfOpen()
    setTimeout(() => {
      // Stays if the user has opened another screen meanwhile.
      if (navigatorRef.getCurrentRoute()?.key === profileKey) navigation.goBack()
    }, 1000)
  }
  const remove = async (removal: Removal) => {
    logger.logEvent(AnalyticsEvent.MEMBER_REMOVE)
    setPendingRemoval(removal)
    // Clears the error of an earlier attempt.
    dispatchSnackbar({type: 'clearFailure'})
    const profileKey = navigatorRef.getCurrentRoute()?.key
    try {
      if (removal === 'remove') {
        await CommunityFirebase.RemoveMember({communityId, joinTimestamp, logger, memberId})
      } else {
        const ban = FirebaseFunctions().httpsCallable('members-banMember')
        await ban({communityId, memberId})
      }
      leaveProfile(profileKey)
    } catch (error) {
      logger.logError(error, 'removing a member', {communityId, memberId, removal})
      showSnackbar({
        text: t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater'),
        variant: 'danger',
      })
    } finally {
      setPendingRemoval(null)
    }
  }
  return {pendingRemoval, remove}
}
