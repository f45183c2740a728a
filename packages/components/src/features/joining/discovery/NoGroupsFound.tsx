import {StyleSheet, Text, View} from 'react-native'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {useAnnouncement} from '@/ui/announcements/useAnnouncement'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {DiscoveryStyles} from './DiscoveryStyles'
import {useStartNewGroup} from './useStartNewGroup'

type NoGroupsFoundProps = {
  name?: string
  testID?: string
  textKey: 'groupDiscovery:noGroupsNamedX' | 'groupDiscovery:noGroupsNearX'
}

/** Shown when a search finds no groups, with a button to create one. */
export function NoGroupsFound({name = '', testID, textKey}: NoGroupsFoundProps) {
  const {t} = useTranslation()
  const startNewGroup = useStartNewGroup()
  useAnnouncement(t(textKey, {name}).replace(/<[^>]*>/g, ''))
  return (
    <View style={styles.content}>
      <View style={DiscoveryStyles.noResults}>
        <Text style={styles.text}>
          <TranslatedMarkup
            components={{bold: <Text style={TextStyles.bold} />}}
            i18nKey={textKey}
            values={{name}}
          />
          {'\n\n'}
          {t('groupDiscovery:becomeALeader')}
        </Text>
      </View>
      <NewZorviButton
        label={t('newGroup:createGroup')}
        mode="outlined"
        onPress={startNewGroup}
        size="medium"
        testID={testID}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING},
  text: {...TextStyles.body1, lineHeight: 22.4},
})
