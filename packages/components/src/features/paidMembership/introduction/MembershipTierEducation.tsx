import {StyleSheet, View} from 'react-native'
import paidMembership from '@/assets/paidMembership.png'
import {Addresses, DefaultPictures} from '@/config/settings'
import {LineItem} from '@/features/payments/plans/LineItem'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {TextKey} from '@/translations/textKeys'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const samplePlans: readonly {count: number; rate: TextKey; title: TextKey}[] = [
  {count: 10, rate: 'memberships:sampleSuperRate', title: 'memberships:sampleSuper'},
  {count: 5, rate: 'memberships:sampleUltimateRate', title: 'memberships:sampleUltimate'},
  {count: 5, rate: 'memberships:sampleSeasonalRate', title: 'memberships:sampleSeasonal'},
]

/** Explains paid membership to leaders, with sample plans. */
export function MembershipTierEducation() {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  return (
    <ZorviContainer maxWidth="xs" style={styles.content}>
      <ZorviTypography role="heading" variant="title1-bold">
        {t('memberships:streamlinePaidMembership')}
      </ZorviTypography>
      <View style={styles.samples}>
        <View style={styles.picture}>
          <ZorviImage
            resizeMode="cover"
            source={paidMembership}
            style={styles.drawing}
            uri={DefaultPictures.paidMembership}
          />
        </View>
        <View style={styles.plans}>
          {samplePlans.map(({count, rate, title}) => (
            <ZorviCard key={title} style={styles.plan}>
              <ZorviTypography numberOfLines={1} variant="body2-semibold">
                {t(title)}
              </ZorviTypography>
              <LineItem description={t('planMembers:memberCount')} isStrong value={String(count)} />
              <LineItem description={t('memberships:rececurringRate')} isStrong value={t(rate)} />
            </ZorviCard>
          ))}
        </View>
      </View>
      <ZorviTypography>{t('memberships:noChasingMembersForMoney')}</ZorviTypography>
      <ZorviTypography color={NewPalette.grey[500]}>
        <TranslatedMarkup
          components={{
            highlight: (
              <ZorviTypography
                color={NewPalette.secondary.base}
                onPress={() => navigation.goToExternalUri(`${Addresses.website}/help/payments`)}
                role="link"
                style={styles.link}
              />
            ),
          }}
          i18nKey="memberships:learnHowItWorks"
        />
      </ZorviTypography>
    </ZorviContainer>
  )
}

const styles = StyleSheet.create({
  // Overrides the image's intrinsic size.
  drawing: {...StyleSheet.absoluteFill, height: '100%', width: '100%'},
  content: {
    gap: 1.5 * StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
    paddingBottom: 120,
  },
  link: {textDecorationLine: 'underline'},
  picture: {
    alignItems: 'center',
    alignSelf: 'stretch',
    backgroundColor: NewPalette.grey[100],
    borderRadius: StyleConstants.ROUNDNESS,
    flex: 1,
    justifyContent: 'center',
    overflow: 'hidden',
  },
  plan: {padding: StyleConstants.SPACING / 2},
  plans: {flex: 1.25, gap: 8},
  samples: {...ViewStyles.Row, gap: StyleConstants.SPACING},
})
