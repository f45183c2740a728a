import {useContext, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Squircle} from '@/ui/cards/Squircle'
import {NewPalette} from '@/ui/look/palette'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {usePersonalInviteLink} from '../usePersonalInviteLink'
import {InviteeName} from './InviteeName'
import {AVATAR_SIZE, InviteStyles} from './InviteStyles'
import {composeTextMessage} from './textMessage'

type SmsContactInviteRecommendationProps = {
  contactBookName: string
  context: string
  phoneNumber: string
  recommended?: boolean
}

/** A contact from the phone's address book, who is invited by text message. */
export function SmsContactInviteRecommendation({
  contactBookName,
  context,
  phoneNumber,
  recommended = false,
}: SmsContactInviteRecommendationProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {communityProfile} = useContext(CommunityContext)
  // On an event's page, the person is invited to the event, otherwise to the group.
  const [{event}] = useContext(ActiveEventContext)
  const {generateLinkAndSave} = usePersonalInviteLink({
    communityProfile,
    event,
    source: 'inviteRecommendation',
  })
  const [isBusy, setIsBusy] = useState(false)

  const invite = async () => {
    setIsBusy(true)
    logger.logEvent(
      recommended ? AnalyticsEvent.InviteRecommendations_Invite : AnalyticsEvent.Invite_Contact,
      {context, type: 'contactBook'},
    )
    try {
      const {inviteLink} = await generateLinkAndSave('contacts')
      const name = event ? event.name : communityProfile?.communityName
      const unnamed = t(event ? 'groupAppearance:shareTitleUnnamed' : 'invites:joinMyGroup')
      const invitation = name ? t('groupAppearance:shareTitle', {communityName: name}) : unnamed
      // Doesn't log the `sms:` link, which contains the contact's phone number.
      logger.logEvent(AnalyticsEvent.Invite_SmsIntent_Created, {
        entityName: name ?? '',
        inviteLink,
      })
      await composeTextMessage(phoneNumber, `${invitation}\n${inviteLink}`)
    } catch (error) {
      logger.logError(error, 'failed to open contact invite intent')
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    }
    setIsBusy(false)
  }

  return (
    <>
      <Squircle
        backgroundColor="gradient"
        color={NewPalette.white}
        iconMode="circle"
        label={contactBookName}
        labelSize={16}
        size={AVATAR_SIZE}
      />
      <InviteeName
        name={contactBookName}
        note={recommended ? t('invites:fromContacts') : undefined}
      />
      <NewZorviButton
        busy={isBusy}
        label={t('invites:invite')}
        mode="outlined"
        onPress={() => void invite()}
        size="medium"
        style={InviteStyles.inviteButton}
      />
    </>
  )
}
