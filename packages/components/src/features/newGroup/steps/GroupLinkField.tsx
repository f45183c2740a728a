import {useContext, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {Hosts} from '@/config/settings'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {groupLink} from '@/model/groups/groupLink'
import {saveCommunityProfile} from '@/model/groups/profile/saveCommunityProfile'
import {useTranslation} from '@/translations/useTranslation'
import {CopyLinkButton} from '@/ui/buttons/CopyLinkButton'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {ZorviPathInput} from '@/ui/inputs/ZorviPathInput'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

class LinkTakenError extends Error {}

type Outcome = 'failed' | 'saved' | 'taken'

/** Lets the founder choose, save and copy the group's short link. */
export function GroupLinkField() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const [outcome, setOutcome] = useState<Outcome>()
  const form = useRecordForm({
    onSaveError: error => setOutcome(error instanceof LinkTakenError ? 'taken' : 'failed'),
    record: {vanityUrl: communityProfile?.vanityUrl ?? ''},
    save: async changes => {
      const {isLinkTaken} = await saveCommunityProfile(communityId, changes, logger)
      if (isLinkTaken) throw new LinkTakenError()
    },
  })
  const path = form.values?.vanityUrl ?? ''

  const save = async () => {
    logger.logEvent(AnalyticsEvent.NewGroup_VanityUrl_Submitted, {communityId})
    Keyboard.dismiss()
    setOutcome(undefined)
    if (await form.submit()) setOutcome('saved')
  }

  const errors = {
    failed: t('shared:genericErrorShort'),
    saved: '',
    taken: t('newGroup:vanityUrlError'),
  }
  return (
    <View style={styles.field}>
      <ZorviTypography variant="body1-medium">{t('newGroup:vanityUrlLabel')}</ZorviTypography>
      <ZorviPathInput
        accessibilityLabel={t('newGroup:vanityUrlLabel')}
        editable={!form.isSaving}
        error={outcome && errors[outcome]}
        helperText={outcome === 'saved' ? t('newGroup:vanityUrlSuccess') : ''}
        onChange={vanityUrl => {
          form.setValue('vanityUrl', vanityUrl)
          setOutcome(undefined)
        }}
        prefix={`${Hosts.groupLink}/`}
        value={path}
      />
      {path !== '' && !form.hasChanges ? (
        <CopyLinkButton
          hideIcon
          label={t('shared:copyLink')}
          onCopy={() =>
            logger.logEvent(AnalyticsEvent.NewGroup_VanityUrl_Copied, {
              communityId,
              context: 'groupCreation',
            })
          }
          size="medium"
          text={groupLink(path)}
        />
      ) : (
        <NewZorviButton
          busy={form.isSaving}
          disabled={path === ''}
          label={t('shared:save')}
          mode="outlined"
          onPress={() => void save()}
          size="medium"
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({field: {gap: 8}})
