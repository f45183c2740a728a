import {useContext} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {BubbleSizes} from '@/features/chat/bubbles/bubbleSizes'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {Squircle} from '@/ui/cards/Squircle'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const examples = [
  'groupSearch:emptyStateExampleOne',
  'groupSearch:emptyStateExampleTwo',
  'groupSearch:emptyStateExampleThree',
] as const

/** Example questions, shown until the user has asked something. */
export function AssistantWelcome() {
  const {t} = useTranslation()
  const {communityProfile} = useContext(CommunityContext)
  const {communityName = '', iconUrl} = communityProfile ?? {}
  return (
    <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
      <Squircle imageUri={iconUrl} label={communityName} size={64} />
      <ZorviTypography align="center" role="heading" variant="title1-semibold">
        {t('groupSearch:emptyStateTitle', {communityName})}
      </ZorviTypography>
      <View style={styles.examples}>
        {examples.map(example => (
          <View key={example} style={styles.example}>
            <ZorviTypography variant="body2-regular">{t(example)}</ZorviTypography>
          </View>
        ))}
      </View>
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  content: {
    alignItems: 'center',
    flexGrow: 1,
    gap: StyleConstants.SPACING,
    justifyContent: 'center',
    padding: StyleConstants.SPACING,
  },
  example: {
    backgroundColor: NewPalette.grey[100],
    borderRadius: BubbleSizes.MESSAGE_BORDER_RADIUS,
    borderTopLeftRadius: 0,
    maxWidth: BubbleSizes.MESSAGE_MAX_WIDTH,
    padding: BubbleSizes.MESSAGE_PADDING,
  },
  examples: {alignItems: 'flex-start', gap: 8, marginTop: StyleConstants.SPACING},
})
