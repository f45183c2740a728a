/*
 * Draws the check-in milestones as a row of badges. useMilestoneData turns the active group and
 * the total into entries that hold the texts, the state and the press handler, and this component
 * lays them out. A reached badge can't be pressed, and an open one acts as a button.
 */
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {MilestoneBadge} from '@/features/events/milestones/MilestoneBadge'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {balancedLines} from '@/ui/text/balancedLines'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useMilestoneData} from './useMilestoneData'

export function CheckInMilestoneView({total}: {total: number}) {
  const communityId = useSelector(selectActiveCommunityId)
  // With a total of 9, the first check-in is reached and the tenth has the link text "1 more to
  // go". With 10, both are reached and no link text is left.
  const milestones = useMilestoneData(communityId, total)
  const {t} = useTranslation()
  // The test id is also the React key, so it must be unique among the milestones. Comparing
  // linkText with '' yields false for an empty text, so no bare string ends up outside a text
  // component.
  return (
    <View style={styles.section} testID={TestId.GroupSettings_CheckInMilestones}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('groupSettings:checkInMilestone.milestones')}
      </ZorviTypography>
      <ZorviTypography>{t('groupSettings:checkInMilestone.milestonesDescription')}</ZorviTypography>
      <View style={styles.badges}>
        {milestones.map(({hasReached, linkText, onPress, targetText, testId}) => (
          <FadingPressable
            disabled={hasReached}
            key={testId}
            onPress={onPress}
            role={hasReached ? undefined : 'button'}
            testID={testId}
          >
            <MilestoneBadge
              firstLine={targetText}
              hasReached={hasReached}
              secondLine={t('events:event')}
            />
            {linkText !== '' && (
              <ZorviTypography
                align="center"
                color={NewPalette.secondary.base}
                style={[styles.link, balancedLines]}
                textBreakStrategy="balanced"
                variant="body2-medium"
              >
                {linkText}
              </ZorviTypography>
            )}
          </FadingPressable>
        ))}
      </View>
    </View>
  )
}

/**
 * Badges align at the top because some have a link text below and others don't. The maximum width
 * makes longer link texts wrap.
 */
const styles = StyleSheet.create({
  badges: {
    alignItems: 'flex-start',
    flexDirection: 'row',
    gap: StyleConstants.SPACING,
    marginTop: 8,
  },
  link: {marginTop: 4, maxWidth: 90},
  section: {gap: 4, padding: StyleConstants.SPACING},
})
