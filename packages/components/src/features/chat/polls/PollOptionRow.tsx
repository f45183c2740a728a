import {useContext} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviCheckbox} from '@/ui/choices/NewZorviCheckbox'
import {NewPalette} from '@/ui/look/palette'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useUpdatePollVoteMutation, type Voter} from './pollVotes'

type OptionProps = {optionId: string; pollId: string; text: string; voters: readonly Voter[]}

export function PollOptionRow({optionId, pollId, text, voters}: OptionProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {threadType, userId} = useContext(ChatScreenContext)
  const update = useUpdatePollVoteMutation(userId)
  const isChecked = voters.some(voter => voter.userId === userId)

  const press = () => {
    if (update.isPending) return
    if (!isChecked) logger.logEvent(AnalyticsEvent.Poll_Voted, {pollId, threadType})
    const vote = {optionId, pollId, type: 'pollVote', vote: !isChecked} as const
    // React Query skips the callbacks of `mutate` if the user has left the chat meanwhile.
    update
      .mutateAsync(vote)
      .catch(() => showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'}))
  }
  return (
    <NewZorviCheckbox
      checked={isChecked}
      // `checked` changes once the back end has stored the vote.
      disabled={update.isPending}
      label={
        <ZorviTypography numberOfLines={2} variant="body1-regular">
          {text}
        </ZorviTypography>
      }
      onPress={press}
      right={
        voters.length > 0 && (
          <ZorviTypography color={NewPalette.grey[950]} variant="caption-regular">
            {t('polls:votes', {count: voters.length})}
          </ZorviTypography>
        )
      }
    />
  )
}
