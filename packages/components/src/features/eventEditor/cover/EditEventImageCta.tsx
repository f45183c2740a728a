import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useTranslation} from '@/translations/useTranslation'
import {NewBadge} from '@/ui/badges/NewBadge'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type EditEventImageCtaProps = {
  /** Whether to mention AI-generated covers. */
  aiBadgeVisible: boolean
  imageUri: string
}

/** The "Add photo" hint on an empty cover. */
export function EditEventImageCta({aiBadgeVisible, imageUri}: EditEventImageCtaProps) {
  const {t} = useTranslation()
  if (imageUri) return null
  return (
    <View style={styles.invitation}>
      <ZorviTypography align="center" color={NewPalette.grey[500]} variant="body1-medium">
        {t('events:addPhoto')}
      </ZorviTypography>
      {aiBadgeVisible && (
        <>
          <ZorviTypography align="center" color={NewPalette.secondary.base} style={styles.hint}>
            {t('events:addPhotoAiSuggestion')}
          </ZorviTypography>
          <NewBadge size="small" userInteractionId={AnalyticsEvent.EditableImage_GenerateWithAi} />
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  hint: {maxWidth: 300},
  invitation: {alignItems: 'center', gap: 8},
})
