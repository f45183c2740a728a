import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {MembershipTierEducation} from './MembershipTierEducation'

/** Introduces paid membership to leaders whose group has set up none. */
export function MembershipTierEducationScreen() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const start = () => {
    logger.logEvent(AnalyticsEvent.MEMBERSHIP_TIER_EDUCATION_START)
    // Replaces this screen, so that going back skips the introduction.
    navigation.goToGroupAdmin_PaidMembership({replace: true})
  }
  return (
    <TitledScreen title={t('memberships:createMembership')} underline>
      <DropShadowScrollView>
        <MembershipTierEducation />
      </DropShadowScrollView>
      <StickyBottomView>
        <NewZorviButton
          label={t('shared:start')}
          onPress={start}
          size="large"
          style={{margin: StyleConstants.SPACING}}
          testID={TestId.MembershipTierEducation_Start}
        />
      </StickyBottomView>
    </TitledScreen>
  )
}
