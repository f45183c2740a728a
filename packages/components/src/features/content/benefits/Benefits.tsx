import {useIsFocused} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AddButton} from '@/features/groups/AddButton'
import {GroupTabTitle} from '@/features/groups/GroupTabTitle'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementCommunityImpression} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {BenefitRecord} from '@/model/content/benefitRecord'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useIsTabVisible} from '@/model/groups/visits/lastVisits'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {selectInAppBadges} from '@/model/store/uiSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {useColumnWidth} from '@/ui/layout/useColumnWidth'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ReorderContextProvider} from '@/ui/reorder/ReorderContext'
import {ReorderDismissable} from '@/ui/reorder/ReorderDismissable'
import {ReorderItem} from '@/ui/reorder/ReorderItem'
import {ReorderPrompt} from '@/ui/reorder/ReorderPrompt'
import {TestId} from '@/ui/testIds/TestId'
import {AddTile} from '../AddTile'
import {BenefitCard} from './BenefitCard'
import {updateCachedBenefits} from './benefitMutations'

const noBenefits: readonly BenefitRecord[] = []
const gap = 16
const textHeight = 106

const swapBenefits = (benefits: readonly BenefitRecord[], itemId: string, otherId: string) => {
  const item = benefits.find(({benefitId}) => benefitId === itemId)
  const other = benefits.find(({benefitId}) => benefitId === otherId)
  if (!item || !other) return benefits
  return benefits.map(shown => {
    if (shown === item) return other
    return shown === other ? item : shown
  })
}

/** Grid of the group's benefits. Users with write permission can reorder it. */
export function Benefits() {
  const client = useQueryClient()
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const communityId = useSelector(selectActiveCommunityId)
  const {data, refetch} = useCommunityStateQuery({communityId})
  const benefits = data?.benefits ?? noBenefits
  const newBenefitCount =
    useSelector(selectInAppBadges).communityBottomNavBadges?.[communityId]?.benefits ?? 0
  const mayWrite = useHasRolePermission({communityId, permission: 'benefitsWrite'})
  const {t} = useTranslation()
  const isVisible = useIsTabVisible(communityId, useIsFocused())
  useEffect(() => {
    // Recorded on each visit: the tab's badge counts the benefits added since the last one.
    if (isVisible) void dispatch(IncrementCommunityImpression(communityId, 'BenefitsScreen'))
  }, [communityId, dispatch, isVisible])
  useEffect(() => {
    // The tab stays mounted, so its list may be older than the benefits that the badge announces.
    if (newBenefitCount > 0) void refetch()
  }, [newBenefitCount, refetch])

  if (!mayWrite && benefits.length === 0) return null
  return (
    <ReorderContextProvider
      contentType="benefits"
      enabled={mayWrite && benefits.length > 1}
      onMutate={({itemId, otherItemId}) =>
        void updateCachedBenefits(client, communityId, shown =>
          swapBenefits(shown, itemId, otherItemId),
        )
      }
    >
      <View style={styles.section}>
        <GroupTabTitle
          Button={
            mayWrite && (
              <AddButton
                label={t('benefits:addBenefit')}
                onPress={() => navigation.goToDeepLink(ZorviLinks.Benefits_Add(communityId))}
                testID={TestId.Benefits_Add}
              />
            )
          }
          text={t('screenTitles:benefits')}
        />
        <ReorderPrompt />
        <ReorderDismissable>
          <Grid benefits={benefits} communityId={communityId} />
        </ReorderDismissable>
      </View>
    </ReorderContextProvider>
  )
}

function Grid({benefits, communityId}: {benefits: readonly BenefitRecord[]; communityId: string}) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {matchXs} = useContentDimensions()
  const {t} = useTranslation()
  const {onLayout, width} = useColumnWidth(StyleConstants.SPACING)
  const columns = matchXs ? 2 : 3
  const cellWidth = Math.floor((width - (columns - 1) * gap) / columns)
  const size = {height: cellWidth + textHeight, width: cellWidth}
  return (
    <View onLayout={onLayout} style={styles.grid}>
      {benefits.map((benefit, index) => (
        <ReorderItem id={benefit.benefitId} key={benefit.benefitId}>
          {reordering => (
            <BenefitCard
              {...reordering}
              {...size}
              benefit={benefit}
              communityId={communityId}
              testId={`${TestId.Benefits_Card}-${index + 1}`}
            />
          )}
        </ReorderItem>
      ))}
      {benefits.length === 0 && (
        <AddTile
          label={t('benefits:addBenefit')}
          onPress={() => {
            logger.logEvent(AnalyticsEvent.Benefits_AddBenefitCardPressed)
            navigation.goToBenefit_Add()
          }}
          style={size}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  grid: {flexDirection: 'row', flexWrap: 'wrap', gap},
  section: {gap: StyleConstants.SPACING, paddingHorizontal: StyleConstants.SPACING},
})
