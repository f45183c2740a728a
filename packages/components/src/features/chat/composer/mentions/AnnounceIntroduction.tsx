import {StyleSheet, View} from 'react-native'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {NewFeatureIntroduction} from '@/ui/tips/NewFeatureIntroduction'
import {announceCommand} from './mentionRules'
import {useCanAnnounce} from './useCanAnnounce'

const bold = {bold: <ZorviTypography variant="body1-semibold" />}

/** Introduces the @announce command to users who may use it. */
export function AnnounceIntroduction() {
  const {t} = useTranslation()
  const canAnnounce = useCanAnnounce()
  const command = `@${announceCommand}`
  return (
    <NewFeatureIntroduction
      bulletItems={[
        t('newFeature:announce.shareImportantUpdates'),
        t('newFeature:announce.gradAttentionOfMembers'),
        t('newFeature:announce.reachEveryone'),
      ]}
      descriptionEl={
        <ZorviTypography variant="body1-regular">
          <TranslatedMarkup components={bold} i18nKey="newFeature:announce.useNewCommand" />
        </ZorviTypography>
      }
      headerEl={
        <ZorviCard>
          <View style={styles.line}>
            <ZorviTypography variant="body1-medium">{command}</ZorviTypography>
            <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
              {t('newFeature:announce.mentionAndEmail')}
            </ZorviTypography>
          </View>
        </ZorviCard>
      }
      permission={canAnnounce}
      title={t('newFeature:announce.broadcastMessage')}
      userInteractionId={command}
    />
  )
}

const styles = StyleSheet.create({
  line: {
    ...ViewStyles.Row,
    flexWrap: 'wrap',
    gap: 8,
    justifyContent: 'space-between',
    padding: 12,
  },
})
