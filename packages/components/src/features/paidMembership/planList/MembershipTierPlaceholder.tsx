import Plus from 'lucide-react-native/icons/plus'
import {StyleSheet, View} from 'react-native'
import paidMembership from '@/assets/paidMembership.png'
import {DefaultPictures} from '@/config/settings'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type MembershipTierPlaceholderProps = {
  /** Adds an illustration and an explanation, for groups without plans. */
  fullContent?: boolean
}

/** A card with a button that opens the editor for a new plan. */
export function MembershipTierPlaceholder({fullContent = false}: MembershipTierPlaceholderProps) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={styles.card}>
      {fullContent && (
        <View style={styles.picture}>
          <ZorviImage
            resizeMode="contain"
            source={paidMembership}
            style={styles.drawing}
            uri={DefaultPictures.paidMembership}
          />
        </View>
      )}
      <ZorviTypography
        align="center"
        testID="membership-tier-placeholder-text"
        variant="title2-bold"
      >
        {t('memberships:membershipTierFullContentTitle')}
      </ZorviTypography>
      {fullContent && (
        <ZorviTypography align="center">
          {t('memberships:membershipTierFullContentDescription').trim()}
        </ZorviTypography>
      )}
      <NewZorviButton
        IconLeft={Plus}
        label={t(fullContent ? 'memberships:createMembershipPlan' : 'memberships:createNewTier')}
        onPress={() => navigation.goToGroupAdmin_CreateMembershipTier()}
        size="large"
        testID="create-membership-tier-button"
      />
    </View>
  )
}

const styles = StyleSheet.create({
  drawing: {height: 200, width: 200},
  card: {
    alignItems: 'center',
    backgroundColor: NewPalette.grey[100],
    borderColor: NewPalette.grey[500],
    borderRadius: StyleConstants.ROUNDNESS,
    borderStyle: 'dashed',
    borderWidth: 1,
    gap: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
  },
  picture: {alignItems: 'center', height: 200, justifyContent: 'center', width: '100%'},
})
