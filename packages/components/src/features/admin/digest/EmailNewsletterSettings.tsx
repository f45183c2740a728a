import CircleCheck from 'lucide-react-native/icons/circle-check'
import CircleX from 'lucide-react-native/icons/circle-x'
import {Pressable, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectCommunitySettings} from '@/model/groups/communitiesSelectors'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ZorviSwitch} from '@/ui/choices/ZorviSwitch'
import {useSavedSwitch} from '@/ui/forms/useSavedSwitch'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {InfoBubble} from '@/ui/tips/InfoBubble'
import {EmailNewsletterUiState, usePreviewEmail} from './usePreviewEmail'

/** Setting for the weekly email to members about the group's events. */
export function EmailNewsletterSettings() {
  const {t} = useTranslation()
  const communityId = useInitialGroupId()
  const settings = useSelector((state: RootState) => selectCommunitySettings(state)[communityId])
  const [isOn, flip] = useSavedSwitch(settings?.eventDigestEmail ?? true, eventDigestEmail =>
    CommunityFirebase.UpdateCommunitySettings(
      communityId,
      {eventDigestEmail},
      {eventDigestEmail: settings?.eventDigestEmail},
    ),
  )
  const preview = usePreviewEmail(communityId)
  if (!settings) return <LoadingScreen />

  return (
    <ZorviContainer maxWidth="xs" style={styles.content}>
      <Pressable accessible={false} onPress={() => flip(!isOn)} style={styles.row} tabIndex={-1}>
        <ZorviTypography style={styles.text}>
          <ZorviTypography variant="body1-semibold">
            {t(isOn ? 'shared:enabled' : 'shared:disabled')}
          </ZorviTypography>{' '}
          {t(
            isOn
              ? 'adminSettings:eventNewsletterEnabledDescription'
              : 'adminSettings:eventNewsletterDisabledDescription',
          )}
        </ZorviTypography>
        <ZorviSwitch
          accessibilityLabel={t('adminSettings:emailNewsletter')}
          onChange={flip}
          value={isOn}
        />
      </Pressable>
      <HorizontalSeparator size={0} />
      <View style={ViewStyles.Row}>
        <ZorviTypography style={styles.question}>
          {t('adminSettings:learnAboutRecipients')}
        </ZorviTypography>
        <InfoBubble
          bodyText={t('adminSettings:whoReceiveEmailsBody')}
          size={24}
          titleText={t('adminSettings:whoReceiveEmails')}
        />
      </View>
      <NewZorviButton
        busy={preview.state === EmailNewsletterUiState.BUSY}
        color={NewPalette.fg}
        label={t('adminSettings:previewEmail')}
        onPress={preview.send}
        size="large"
        style={styles.preview}
      />
      <FullScreenToast
        Icon={CircleCheck}
        onDismiss={preview.reset}
        subtext={t('adminSettings:previewEmailSentSubtext', {email: preview.email})}
        text={t('adminSettings:previewEmailSent')}
        visible={preview.state === EmailNewsletterUiState.SEND_SUCCESS}
      />
      <FullScreenToast
        Icon={CircleX}
        onDismiss={preview.reset}
        text={t('shared:genericErrorShort')}
        visible={preview.state === EmailNewsletterUiState.SEND_ERROR}
      />
    </ZorviContainer>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  preview: {marginTop: StyleConstants.SPACING},
  question: {flexShrink: 1},
  row: {...ViewStyles.Row, gap: StyleConstants.SPACING},
  text: {flex: 1},
})
