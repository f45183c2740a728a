import {useState} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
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

/** Asks whoever has left a group, or ended a membership, what they would tell its organizers. */
export function GroupFeedbackModal() {
  const dispatch = useAppDispatch()
  const askedId = useSelector(selectGroupFeedbackPromptCommunityId)
  const askedName = useSelector(selectAllCommunityProfiles)[askedId]?.communityName ?? ''
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const {t} = useTranslation()
  /** Outlives the question, which ends when the feedback is stored. */
  const [ratedId, setRatedId] = useState('')
  const [isRating, setIsRating] = useState(false)
  if (!isSignedIn) return null

  const answer = () => {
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
            onPress: answer,
            testID: TestId.GroupFeedback_Prompt_Accept,
          },
        ]}
        body={t('giveFeedback:cancellationDialogBody', {communityName: askedName})}
        dismissable={false}
        title={t('giveFeedback:cancellationDialogTitle')}
        // At once: whoever has another group is in it by now, and nobody is interrupted later.
        // What was refused can be sent again.
        visible={askedId !== '' && !isRating}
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
