import {useRef, useState} from 'react'
import {type HostInstance, StyleSheet, View} from 'react-native'
import {CreateAccountModal} from '@/features/auth/login/CreateAccountModal'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {NameIsRequiredDialog} from '@/features/members/NameIsRequiredDialog'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import {JoinAction} from '@/model/groups/join/joinRules'
import {textSeparator} from '@/translations/textSeparator'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {RequestToJoinFlow} from '../requestToJoin/RequestToJoinFlow'
import {InvitedBy} from './InvitedBy'
import {LeaveGroupButton} from './LeaveGroupButton'
import {PendingRequest} from './PendingRequest'
import {useJoinButton} from './useJoinButton'
import {type JoinInputs, type JoinSituation, useJoinSituation} from './useJoinSituation'

type JoinNowButtonProps = JoinInputs & {testID?: string}

/** The buttons to join a group, on the group's page and its events. They depend on the user's situation. */
export function JoinNowButton(props: JoinNowButtonProps) {
  return (
    <CommunityContextProvider communityId={props.communityProfile?.communityId ?? ''}>
      <JoinSection {...props} />
    </CommunityContextProvider>
  )
}

function JoinSection({testID, ...originalInputs}: JoinNowButtonProps) {
  const [unapprovedInviteId, setUnapprovedInviteId] = useState<string>()
  const {invite} = originalInputs
  // An invite that needs approval works like an ordinary link to the group.
  const inviteNeedsApproval =
    unapprovedInviteId !== undefined && invite?.inviteId === unapprovedInviteId
  const inputs = inviteNeedsApproval
    ? {...originalInputs, invite: {...invite, type: 'share'}}
    : originalInputs
  const currentSituation = useJoinSituation(inputs)
  const buttonsRef = useRef<HostInstance>(null)
  const button = useJoinButton(currentSituation, inputs, {
    buttons: buttonsRef,
    onInviteNeedsApproval: () => setUnapprovedInviteId(invite?.inviteId),
  })
  const {lockedControls, dismissPrompt, prompt} = button
  const situation = {...currentSituation, ...lockedControls}
  return (
    <View ref={buttonsRef} style={styles.block} testID={testID}>
      {situation.hasPendingRequest && <PendingRequest communityId={situation.communityId} />}
      <JoinControls button={button} inputs={inputs} situation={situation} />
      {(inputs.membership !== GroupMembership.MEMBER || lockedControls) && (
        <Conditions {...situation} />
      )}
      <CreateAccountModal
        context={inputs.invite ? 'inviteNewMemberOnbordingFlow' : 'groupPageNewMemberOnbordingFlow'}
        onDismiss={() => dismissPrompt('createAccount')}
        onSuccess={button.onSignedIn}
        visible={prompt === 'createAccount'}
      />
      <NameIsRequiredDialog
        context="group"
        onDismiss={() => dismissPrompt('nameRequired')}
        visible={prompt === 'nameRequired'}
      />
      <RequestToJoinFlow
        onDismiss={() => dismissPrompt('requestFlow')}
        onSuccess={button.onRequestReady}
        visible={prompt === 'requestFlow'}
      />
    </View>
  )
}

type JoinControlsProps = {
  button: ReturnType<typeof useJoinButton>
  inputs: JoinInputs
  situation: JoinSituation
}

function JoinControls({button, inputs, situation}: JoinControlsProps) {
  const {t} = useTranslation()
  const {communityProfile, invite, membership} = inputs
  const {communityId, userId} = situation
  // After a failure, the next press tries again. It also needs the user's name, which isn't known before.
  const isLoading = situation.isLoading && !(situation.retry && situation.isMembershipKnown)
  const {state} = button
  const isWorking = state === 'BUSY' || state === 'LOGIN_SUCCESS'

  switch (situation.action) {
    case JoinAction.ACCEPT_INVITE: {
      const isIdle = state === 'IDLE' && !isLoading
      return (
        <>
          <InvitedBy context="groupInvite" invite={invite} />
          <NewZorviButton
            busy={state === 'ACCEPTING_INVITE' || state === 'LOGIN_SUCCESS'}
            disabled={!isIdle}
            label={t('groupDiscovery:acceptInvite')}
            onPress={button.onAccept}
            size="large"
            testID={TestId.Invite_AcceptInvite}
          />
          {situation.canDecline && (
            <NewZorviButton
              busy={state === 'DECLINING_INVITE'}
              disabled={!isIdle}
              label={t('groupDiscovery:decline')}
              mode="outlined"
              onPress={button.onDecline}
              size="large"
              testID={TestId.Invite_DeclineInvite}
            />
          )}
        </>
      )
    }
    case JoinAction.GO_TO_GROUP:
      return (
        <NewZorviButton
          label={t('groupDiscovery:goToGroup')}
          onPress={button.onGoToGroup}
          size="large"
          testID={TestId.Discovery_GoToGroup}
        />
      )
    case JoinAction.GROUP_IS_FULL:
      return <NewZorviButton disabled label={t('groupDiscovery:currentlyFull')} size="large" />
    case JoinAction.GROUP_INACTIVE:
      return <NewZorviButton disabled label={t('groupDiscovery:currentlyResting')} size="large" />
    case JoinAction.JOIN_NOW:
      return (
        <NewZorviButton
          busy={isWorking || isLoading}
          label={t('groupDiscovery:join')}
          onPress={button.onJoinNow}
          size="large"
          testID={TestId.Discovery_JoinNow}
        />
      )
    case JoinAction.REQUEST_TO_JOIN:
      return membership === GroupMembership.INTERESTED ? null : (
        <>
          <InvitedBy context="groupInvite" invite={invite} />
          <NewZorviButton
            busy={isWorking || !situation.isMembershipKnown}
            disabled={!communityProfile}
            label={t('groupDiscovery:join')}
            onPress={button.onRequest}
            size="large"
            testID={TestId.Discovery_RequestToJoin}
          />
        </>
      )
    case JoinAction.START_MEMBERSHIP:
      return (
        <>
          <NewZorviButton
            busy={state === 'START_MEMBERSHIP_PRESSED'}
            label={t('groupDiscovery:join')}
            onPress={button.onStart}
            size="large"
            testID={TestId.Discovery_StartMembership}
          />
          {membership === GroupMembership.MEMBER && (
            <LeaveGroupButton communityId={communityId} userId={userId} />
          )}
        </>
      )
    default:
      return null
  }
}

/** The conditions for joining, as a caption below the buttons. */
function Conditions(situation: JoinSituation) {
  const {action, approvalPolicy, freeTrialDays, isLoading, isGroupInactive, showPaywall} = situation
  const {t} = useTranslation()
  if (isGroupInactive && isLoading) return null
  if (action === JoinAction.GROUP_INACTIVE)
    return <Caption text={t('groupDiscovery:restingBody')} />
  // A personal invitation counts as approval. An inactive group has nobody who could approve.
  const needsApproval =
    approvalPolicy === 'manual' && action !== JoinAction.ACCEPT_INVITE && !isGroupInactive
  const conditions = [
    isGroupInactive && t('groupDiscovery:leadAgain'),
    needsApproval && t('groupDiscovery:adminApproval'),
    showPaywall && t('groupDiscovery:membershipRequired'),
    freeTrialDays > 0 && t('groupDiscovery:freeTrialPeriod', {days: freeTrialDays}),
  ].filter(Boolean)
  return conditions.length === 0 ? null : <Caption text={conditions.join(textSeparator())} />
}

const Caption = ({text}: {text: string}) => (
  <ZorviTypography align="center" color={NewPalette.grey[950]} variant="caption-regular">
    {text}
  </ZorviTypography>
)

const styles = StyleSheet.create({block: {gap: 8}})
