import SquareCheck from 'lucide-react-native/icons/square-check'
import Square from 'lucide-react-native/icons/square'
import {use, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {ZorviCard} from '../../../ui/cards/ZorviCard'
import {ZorviTextListItem} from '../../../ui/inputs/ZorviTextListItem'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {TestId} from '../../../ui/testIds/TestId'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {useOpenRecordLink} from '../../navigation/useOpenRecordLink'
import {CommunityContext} from '../CommunityContext'
import {type CommunityChecklistItem, useFetchCommunityChecklist} from './useFetchCommunityChecklist'

/** What is left to do before a group is ready for its members. */
export function CommunityChecklist() {
  const {communityId} = use(CommunityContext)
  const {data} = useFetchCommunityChecklist({communityId})
  const logger = useLoggingService()
  const {t} = useTranslation()
  const checklist = data?.checklist ?? []
  const count = checklist.length

  useEffect(() => {
    if (count) logger.logEvent(AnalyticsEvent.GroupAdmin_Checklist_Viewed)
  }, [count, logger])

  if (!count) return null
  return (
    <ZorviCard style={styles.card} testID={TestId.GroupSettings_Checklist}>
      <View>
        <ZorviTypography variant="title2-semibold">
          {t('adminSettings:checklistTitle')}
        </ZorviTypography>
        <ZorviTypography>{t('adminSettings:checklistSubtitle')}</ZorviTypography>
      </View>
      {checklist.map(item => item && <ChecklistRow item={item} key={item.id} />)}
    </ZorviCard>
  )
}

function ChecklistRow({item}: {item: CommunityChecklistItem}) {
  const {completed = false, deepLink, externalLink, id, title} = item
  const logger = useLoggingService()
  const openLink = useOpenRecordLink()
  const link = externalLink || deepLink

  const open = () => {
    logger.logEvent(AnalyticsEvent.GroupAdmin_ChecklistItem_Clicked, {item: id})
    openLink(link)
  }
  const Mark = completed ? SquareCheck : Square
  const leadsSomewhere = !completed && !!link
  return (
    <ZorviTextListItem
      LeftElement={
        <Mark color={completed ? NewPalette.secondary.base : NewPalette.grey[500]} size={24} />
      }
      chevron={leadsSomewhere}
      onPress={leadsSomewhere ? open : undefined}
      style={completed && styles.completed}
      testID={`${TestId.GroupSettings_ChecklistItem}-${id}`}
      title={title}
    />
  )
}

const styles = StyleSheet.create({
  card: {
    gap: StyleConstants.SPACING,
    marginHorizontal: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
  },
  completed: {color: NewPalette.secondary.base, textDecorationLine: 'line-through'},
})
