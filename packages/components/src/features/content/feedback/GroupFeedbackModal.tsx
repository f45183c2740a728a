import {useState} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveCommunityId,
  selectAllCommunityProfiles,
  selectGroupFeedbackPromptCommunityId,
} from '@/model/groups/communitiesSelectors'
import {GroupFeedbackModalDismissed} from '@/model/groups/groupsActions'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {TestId} from '@/ui/testIds/TestId'
import {FeedbackCard} from './FeedbackCard'

/** Asks users for feedback after they have left a group or ended a membership. */
export function GroupFeedbackModal() {
  const dispatch = useAppDispatch()
  const activeId = useSelector(selectActiveCommunityId)
  const askedId = useSelector(selectGroupFeedbackPromptCommunityId)
  const askedName = useSelector(selectAllCommunityProfiles)[askedId]?.communityName ?? ''
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const {t} = useTranslation()
  /** Remains set when `askedId` is cleared after saving, so that the sheet can close with its animation. */
  const [ratedId, setRatedId] = useState('')
  const [isRating, setIsRating] = useState(false)
  if (!isSignedIn) return null

  const openFeedback = () => {
    setRatedId(askedId)
    setIsRating(true)
  }
  const end = () => dispatch(GroupFeedbackModalDismissed())
  return (
    <>
      <ZorviDialog
        actions={[
          {
            label: t('shared:notNow'),
            onPress: end,
            testID: TestId.GroupFeedback_Prompt_Reject,
          },
          {
            backgroundColor: NewPalette.fg,
            color: NewPalette.bg,
            label: t('giveFeedback:cancellationDialogAccept'),
            onPress: openFeedback,
            testID: TestId.GroupFeedback_Prompt_Accept,
          },
        ]}
        body={t('giveFeedback:cancellationDialogBody', {communityName: askedName})}
        dismissable={false}
        title={t('giveFeedback:cancellationDialogTitle')}
        // Not shown in another group. Opens again if the sheet was closed after an error, so that the user can
        // retry.
        visible={askedId !== '' && (activeId === '' || activeId === askedId) && !isRating}
      />
      {ratedId !== '' && (
        <FeedbackCard
          communityId={ratedId}
          onDismiss={() => setIsRating(false)}
          onEnd={end}
          visible={isRating}
        />
      )}
    </>
  )
}
