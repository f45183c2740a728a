import Copy from 'lucide-react-native/icons/copy'
import Lock from 'lucide-react-native/icons/lock'
import {StyleSheet, View} from 'react-native'
import {RolesWrappingList} from '@/features/roles/pills/RolesWrappingList'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {type BenefitRecord, isCodeHidden} from '@/model/content/benefitRecord'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {trackedLink} from './trackedLink'
import {useCopyWithToast} from './useCopyWithToast'

export const hasCallToAction = (benefit: BenefitRecord) =>
  Boolean(benefit.url || benefit.discount?.code) || isCodeHidden(benefit)

/** The discount code or the roles that unlock it, and the link to the partner. */
export function BenefitsDetailsCta({benefit}: {benefit: BenefitRecord}) {
  const logger = useLoggingService()
  const openLink = useOpenRecordLink()
  const {t} = useTranslation()
  const roles = useVisibleBenefitRoles(benefit)
  const {benefitId, discount, url} = benefit
  // An offer for secret roles isn't advertised to others.
  if (isCodeHidden(benefit) && roles.length === 0) return null
  return (
    <View style={styles.content}>
      {isCodeHidden(benefit) && <LockedCode roles={roles} />}
      {discount?.code ? <OpenCode benefitId={benefitId} code={discount.code} /> : null}
      {url ? (
        <NewZorviButton
          label={t('shared:visit')}
          onPress={() => {
            logger.logEvent(AnalyticsEvent.Benefits_LinkVisited, {benefitId})
            openLink(trackedLink(benefit), {above: true})
          }}
          size="large"
        />
      ) : null}
    </View>
  )
}

/** The roles that unlock the code, without secret ones unless the user is an admin. */
const useVisibleBenefitRoles = ({communityId, roleIds}: BenefitRecord) => {
  const {data} = useCommunityStateQuery({communityId: communityId ?? ''})
  const isAdmin = data?.rolePermissions?.admin === true
  return (data?.communityRoles ?? []).filter(
    ({id, secret}) => roleIds?.[id] && (isAdmin || !secret),
  )
}

function LockedCode({roles}: {roles: readonly RoleRecord[]}) {
  const {t} = useTranslation()
  return (
    <View style={styles.section} testID={TestId.Benefits_UnlockCode}>
      <ZorviTypography variant="body1-semibold">{t('benefits:unlockCode')}</ZorviTypography>
      <View style={styles.locked}>
        <Lock color={NewPalette.grey[950]} size={20} />
        <View style={styles.lockedTexts}>
          <ZorviTypography variant="body2-regular">
            {t('benefits:restrictedByRoles')}
          </ZorviTypography>
          <RolesWrappingList context="benefitDetails" data={roles} />
        </View>
      </View>
    </View>
  )
}

function OpenCode({benefitId, code}: {benefitId: string; code: string}) {
  const copy = useCopyWithToast()
  const logger = useLoggingService()
  const {t} = useTranslation()
  return (
    <View style={styles.section} testID={TestId.Benefits_DiscountCode}>
      <ZorviTypography variant="body1-semibold">{t('benefits:useCode')}</ZorviTypography>
      <FadingPressable
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Benefits_CodeCopied, {benefitId})
          void copy(code, t('benefits:codeCopied'))
        }}
        role="button"
        style={styles.code}
      >
        <ZorviTypography numberOfLines={1} style={styles.codeText} variant="body1-semibold">
          {code}
        </ZorviTypography>
        <Copy color={NewPalette.secondary.base} size={20} />
      </FadingPressable>
    </View>
  )
}

const styles = StyleSheet.create({
  code: {
    alignItems: 'center',
    borderColor: NewPalette.secondary.base,
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    flexDirection: 'row',
    gap: 8,
    padding: 12,
  },
  codeText: {flex: 1},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  locked: {
    backgroundColor: NewPalette.grey[100],
    borderRadius: StyleConstants.ROUNDNESS,
    flexDirection: 'row',
    gap: 12,
    padding: 12,
  },
  lockedTexts: {flex: 1, gap: 8},
  section: {gap: 8},
})
