import {StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {selectCommunityMember} from '@/model/groups/communitiesSelectors'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {LeaveGuard, shortDiscardTexts} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {DismissKeyboard} from '@/ui/keyboard/DismissKeyboard'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {ExpandableView} from '@/ui/layout/ExpandableView'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {Spacer} from '@/ui/layout/Spacer'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useSaveAndLeave} from '../frame/useSaveAndLeave'
import {ChooseWelcomerModal} from './ChooseWelcomerModal'
import {useWelcomeMessageForm} from './useWelcomeMessageForm'

/** Settings of the message to new members: whether it is sent, its sender and its text. */
export function WelcomeMessageAdmin() {
  const {t} = useTranslation()
  const communityId = useInitialGroupId()
  const form = useWelcomeMessageForm(communityId)
  const saveAndLeave = useSaveAndLeave(form)
  const [isChoosing, choose, stopChoosing] = useZorviDialogState()
  const {guard, hasFailed, isLoading, isSaving, retry, setValue, values} = form
  if (!values) return hasFailed && !isLoading ? <RetryNote onRetry={retry} /> : <LoadingScreen />

  const {enabled, greeterUserId, message} = values
  return (
    <DropShadowScrollView showsVerticalScrollIndicator={false}>
      <LeaveGuard {...guard} texts={shortDiscardTexts} />
      <DismissKeyboard>
        <ZorviContainer maxWidth="xs" style={styles.content}>
          <SwitchControl
            description={t(
              enabled
                ? 'adminSettings:welcomeMessageEnabledDescription'
                : 'adminSettings:welcomeMessageDisabledDescription',
            )}
            onValue={isOn => setValue('enabled', isOn)}
            title={t(
              enabled
                ? 'adminSettings:welcomeMessageEnabled'
                : 'adminSettings:welcomeMessageDisabled',
            )}
            value={enabled}
          />
          <Spacer />
          <ExpandableView visible={enabled}>
            <HorizontalSeparator />
            <ZorviTypography>{t('adminSettings:welcomeMessageGreeter')}</ZorviTypography>
            <Greeter communityId={communityId} onChoose={choose} userId={greeterUserId} />
            <Spacer />
            <NewZorviTextInput
              autoCapitalize="sentences"
              editable={enabled}
              label={t('adminSettings:welcomeMessage')}
              maxHeight={320}
              multiline
              onChangeText={text => setValue('message', text)}
              value={message}
            />
            <Spacer size={2 * StyleConstants.SPACING} />
          </ExpandableView>
          <NewZorviButton
            busy={isSaving}
            label={t('shared:save')}
            onPress={saveAndLeave}
            size="large"
          />
        </ZorviContainer>
      </DismissKeyboard>
      <ChooseWelcomerModal
        communityId={communityId}
        onDismiss={userId => {
          if (userId) setValue('greeterUserId', userId)
          stopChoosing()
        }}
        visible={isChoosing}
      />
    </DropShadowScrollView>
  )
}

type GreeterProps = {communityId: string; onChoose: () => void; userId: string}

function Greeter({communityId, onChoose, userId}: GreeterProps) {
  const {t} = useTranslation()
  const member = useSelector((state: RootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  return (
    <MemberListItemCompact
      action={
        <NewZorviButton label={t('shared:change')} mode="text" onPress={onChoose} size="small" />
      }
      fetchUserProfile={userId !== ''}
      fullName={userId ? member?.fullName : t('adminSettings:chooseGreeter')}
      onPress={onChoose}
      subtext={member?.title}
      userId={userId}
    />
  )
}

const styles = StyleSheet.create({content: {padding: StyleConstants.SPACING}})
