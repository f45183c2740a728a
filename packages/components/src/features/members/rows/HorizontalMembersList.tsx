import {memo, type ReactElement} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useNewBadging} from '@/model/groups/visits/useNewBadging'
import {selectActiveCommunityProspects} from '@/model/members/memberSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography, type ZorviTypographyProps} from '@/ui/text/ZorviTypography'
import {PrimaryMembershipBadge} from '../badges/PrimaryMembershipBadge'
import {
  MemberHorizontalListItem,
  type MemberHorizontalListItemProps,
} from './MemberHorizontalListItem'

type TileProps = Omit<MemberHorizontalListItemProps, 'newUserIds' | 'onPress' | 'testID' | 'userId'>

export type HorizontalMembersListProps = TileProps & {
  description?: string
  highlightColor?: string
  label?: string
  labelStyle?: ZorviTypographyProps['style']
  /** Rendered after the last member. */
  listFooterPredicate?: () => ReactElement
  onMemberPress?: (userId: string) => void
  userIds: readonly string[]
}

/** A horizontal list of members with a title. */
export const HorizontalMembersList = memo(function HorizontalMembersList({
  description,
  fetchUserProfile = false,
  highlightColor = NewPalette.grey[990],
  label,
  labelStyle,
  listFooterPredicate,
  onMemberPress,
  userIds,
  ...tileProps
}: HorizontalMembersListProps) {
  const {bucketName, communityId = '', compact = false} = tileProps
  const {t} = useTranslation()
  const {clearNewBadge, newContentIds} = useNewRequests(bucketName, communityId)
  const press = (userId: string) => {
    clearNewBadge(userId)
    onMemberPress?.(userId)
  }
  const hasCount = userIds.length >= 4 && !compact
  return (
    <View>
      {label ? (
        <View style={compact ? styles.compactHeader : styles.header}>
          <View style={styles.title}>
            <ZorviTypography
              color={highlightColor}
              role="heading"
              style={labelStyle}
              variant="title2-semibold"
            >
              {hasCount ? t('shared:labelWithCount', {label, number: userIds.length}) : label}
            </ZorviTypography>
            {bucketName === 'recentMemberships' && (
              <PrimaryMembershipBadge
                communityId={communityId}
                context="members"
                interactive
                size={32}
              />
            )}
          </View>
          {description ? (
            <ZorviTypography color={NewPalette.grey[950]}>{description}</ZorviTypography>
          ) : null}
        </View>
      ) : null}
      <FlatList
        ListFooterComponent={listFooterPredicate}
        contentContainerStyle={styles.strip}
        data={userIds}
        horizontal
        initialNumToRender={50}
        keyExtractor={userId => userId}
        keyboardShouldPersistTaps="handled"
        renderItem={({index, item}) => (
          <MemberHorizontalListItem
            {...tileProps}
            fetchUserProfile={fetchUserProfile}
            newUserIds={newContentIds}
            onPress={press}
            testID={`${bucketName}-${index + 1}`}
            userId={item}
          />
        )}
        showsHorizontalScrollIndicator={false}
      />
    </View>
  )
})

const noRequests: [] = []

/** Only join requests get a "new" badge. */
const useNewRequests = (bucketName: string, communityId: string) => {
  const requests = useSelector(selectActiveCommunityProspects)
  return useNewBadging({
    allContent: bucketName === 'prospects' ? requests : noRequests,
    communityId,
    screen: 'members',
  })
}

const styles = StyleSheet.create({
  compactHeader: {paddingBottom: 8, paddingHorizontal: StyleConstants.SPACING},
  header: {padding: StyleConstants.SPACING, paddingTop: 0},
  strip: {gap: StyleConstants.SPACING, paddingHorizontal: StyleConstants.SPACING},
  title: {...ViewStyles.Row, gap: StyleConstants.SPACING},
})
