/*
 * Lists a group's setup steps and refreshes them after the user has been to one. Pressing an
 * unfinished step logs it, sets a flag in a ref and opens its link. When the tab regains focus, an
 * effect finds the flag, clears it and invalidates the query, so the list can show the new state.
 * ChecklistRow decides which rows can be pressed.
 */
import {useQueryClient} from '@tanstack/react-query'
import Square from 'lucide-react-native/icons/square'
import SquareCheck from 'lucide-react-native/icons/square-check'
import {use, useEffect, useRef} from 'react'
import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {
  type CommunityChecklistItem,
  InvalidateCommunityChecklist,
  useFetchCommunityChecklist,
} from '@/model/groups/useFetchCommunityChecklist'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {ZorviTextListItem} from '@/ui/lists/ZorviTextListItem'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** The steps to set up a group, with the completed ones ticked off. */
export function CommunityChecklist({focused}: {focused: boolean}) {
  const {communityId} = use(CommunityContext)
  const queryClient = useQueryClient()
  // A ref rather than state, since changing it should not cause a render. The focus effect reads
  // it.
  const hasOpenedStep = useRef(false)
  const {data} = useFetchCommunityChecklist({communityId})
  const logger = useLoggingService()
  const openLink = useOpenRecordLink()
  const {t} = useTranslation()
  // Until data arrives the list is empty, so a count of 0 covers both loading and having no steps.
  const checklist = data?.checklist ?? []
  const count = checklist.length

  // Depends on the count, not on the list, so a reload that returns the same number of steps does
  // not log another view. An empty list is not logged.
  useEffect(() => {
    if (count) logger.logEvent(AnalyticsEvent.GroupAdmin_Checklist_Viewed)
  }, [count, logger])

  // Reloads the checklist when the user returns from a step, which they may have completed.
  useEffect(() => {
    // On the first focus the flag is still false, so nothing is reloaded. After a step is opened,
    // losing focus stops here too, and the next focus goes on to reload.
    if (!focused || !hasOpenedStep.current) return
    // Cleared so that later focus changes don't reload the list until another step is opened.
    hasOpenedStep.current = false
    void InvalidateCommunityChecklist(communityId, queryClient)
  }, [communityId, focused, queryClient])

  // ChecklistRow passes this on as a press handler just for unfinished steps with a link, so
  // linkOf has a link to return here.
  const openStep = (item: CommunityChecklistItem) => {
    logger.logEvent(AnalyticsEvent.GroupAdmin_ChecklistItem_Clicked, {item: item.id})
    hasOpenedStep.current = true
    openLink(linkOf(item), {above: true})
  }

  // Has to stay below the hooks, which React needs to run in the same order on every render.
  if (!count) return null
  return (
    <ZorviCard style={styles.card} testID={TestId.GroupSettings_Checklist}>
      <View>
        <ZorviTypography role="heading" variant="title2-semibold">
          {t('adminSettings:checklistTitle')}
        </ZorviTypography>
        <ZorviTypography>{t('adminSettings:checklistSubtitle')}</ZorviTypography>
      </View>
      {checklist.map(
        item => item && <ChecklistRow item={item} key={item.id} onOpen={() => openStep(item)} />,
      )}
    </ZorviCard>
  )
}

/**
 * The external link wins if a step has both. An empty one falls through to the deep link, because
 * `||` skips empty strings.
 */
const linkOf = ({deepLink, externalLink}: CommunityChecklistItem) => externalLink || deepLink

type ChecklistRowProps = {item: CommunityChecklistItem; onOpen: () => void}

function ChecklistRow({item, onOpen}: ChecklistRowProps) {
  const {t} = useTranslation()
  // A step without the completed field counts as unfinished.
  const {completed = false, id, title} = item
  const Mark = completed ? SquareCheck : Square
  // A finished step can't be opened again, even if it has a link.
  const isPressable = !completed && !!linkOf(item)
  // The mark is exposed to screen readers as an image labelled "done" for finished steps. For the
  // others it gets no label or role.
  return (
    <ZorviTextListItem
      LeftElement={
        <View
          accessible={completed}
          aria-label={completed ? t('shared:done') : undefined}
          role={completed ? 'img' : undefined}
        >
          <Mark color={completed ? NewPalette.secondary.base : NewPalette.grey[500]} size={24} />
        </View>
      }
      onPress={isPressable ? onOpen : undefined}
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
