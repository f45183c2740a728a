import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useIsLastMember} from '@/features/groups/useIsLastMember'
import {useSuccessorNote} from '@/features/groups/useSuccessorNote'
import {FirebaseLeaveCommunity} from '@/model/groups/leaving/FirebaseLeaveCommunity'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useJoinErrors} from './useJoinErrors'

/** Lets a member who doesn't want to pay leave the group. */
export function LeaveGroupButton({communityId, userId}: {communityId: string; userId: string}) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {clearError, showError} = useJoinErrors()
  const {t} = useTranslation()
  // Before paying, only leaders can read the list of members.
  const isLead = useCommunityProfile(communityId)?.leadUserIds?.[userId] === true
  const successor = useSuccessorNote(isLead ? communityId : '')
  const isLastMember = useIsLastMember(isLead ? communityId : '')
  const [isLeaving, askToLeave, closeDialog] = useZorviDialogState()

  const leave = () => {
    clearError()
    // The last member isn't asked for feedback, because nobody is left to read it.
    dispatch(FirebaseLeaveCommunity(communityId, userId, logger, !isLastMember)).catch(() =>
      showError(),
    )
    navigation.openDrawer()
  }

  return (
    <>
      <NewZorviButton
        color={NewPalette.grey[500]}
        label={t('groupDiscovery:leave')}
        mode="outlined"
        onPress={askToLeave}
        size="large"
        testID="leave-group-button"
      />
      <NewZorviDialog
        actions={[
          {color: NewPalette.error.base, label: t('groupSettings:leave'), onPress: leave},
          {label: t('groupDiscovery:stay'), mode: 'outlined'},
        ]}
        body={[t('groupDiscovery:rejoinAnytime'), successor].filter(Boolean).join('\n\n')}
        onDismiss={closeDialog}
        title={t('groupDiscovery:areYouLeaving')}
        visible={isLeaving}
      />
    </>
  )
}
