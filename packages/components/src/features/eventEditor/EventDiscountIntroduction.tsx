import {useContext} from 'react'
import {StyleSheet} from 'react-native'
import eventDiscount from '@/assets/eventDiscount.jpg'
import {DefaultPictures} from '@/config/settings'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {t} from '@/translations/translate'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {NewFeatureIntroduction} from '@/ui/tips/NewFeatureIntroduction'

/** Introduces event discounts for roles to the group's admins. */
export function EventDiscountIntroduction() {
  const {communityId} = useContext(CommunityContext)
  const navigation = useZorviNavigation()
  const isAdmin = useHasRolePermission({communityId, permission: 'admin'})
  return (
    <NewFeatureIntroduction
      bulletItems={[t('events:discountsReward'), t('events:discountsOrganize')]}
      descriptionEl={
        <ZorviTypography>
          <TranslatedMarkup
            components={{name: <ZorviTypography variant="body1-semibold" />}}
            i18nKey="events:discountsIntroduction"
          />
        </ZorviTypography>
      }
      headerEl={
        <ZorviImage
          aspectRatio={2}
          source={eventDiscount}
          style={styles.picture}
          uri={DefaultPictures.eventDiscount}
        />
      }
      onPress={() => navigation.goToDeepLink(ZorviLinks.GroupAdmin_Roles(communityId))}
      permission={isAdmin}
      title={t('events:discountsTitle')}
      userInteractionId="eventDiscount"
    />
  )
}

const styles = StyleSheet.create({picture: {width: '100%'}})
