import {memo, type ReactNode} from 'react'
import {type StyleProp, StyleSheet, Text, View, type ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {selectOneMemberIcebreakerResponses} from '@/model/members/icebreakerSelectors'
import type {RootState} from '@/model/store/RootState'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {usePressGuard} from '@/ui/buttons/usePressGuard'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {Avatar} from '@/ui/people/Avatar'
import type {TypographyVariantName} from '@/ui/text/typographyVariants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MiniBadges} from '../badges/MiniBadges'
import {findHighlight} from './highlight'
import {AVATAR_SIZE, MemberListStyles} from './MemberListStyles'

type MemberListItemProps = {
  RightComponent?: ReactNode
  avatarSize?: number
  communityMember: CommunityMemberRecord
  containerStyle?: StyleProp<ViewStyle>
  /** The search text; '' without a search. */
  highlightText?: string
  /** Names the list, for analytics. */
  memberBucket: string
  nameVariant?: TypographyVariantName
  onPress: (userId: string, memberBucket: string) => void
  showBadges?: boolean
  showSubText?: boolean
  testID?: string
  userId: string
}

/** A row in the member directory. */
export const MemberListItem = memo(function MemberListItem({
  RightComponent,
  avatarSize = AVATAR_SIZE,
  communityMember,
  containerStyle,
  highlightText = '',
  memberBucket,
  nameVariant = 'body1-medium',
  onPress,
  showBadges = false,
  showSubText = true,
  testID,
  userId,
}: MemberListItemProps) {
  const guard = usePressGuard()
  return (
    <FadingPressable
      onPress={() => guard(() => onPress(userId, memberBucket))}
      role="button"
      style={[MemberListStyles.container, containerStyle]}
      testID={testID}
    >
      <View
        style={[MemberListStyles.memberContainer, RightComponent ? styles.fullWidth : undefined]}
      >
        <Avatar
          fetchUserProfile={false}
          photoUrl={communityMember.profilePhotoUrl}
          size={avatarSize}
          userId={userId}
        />
        <View style={MemberListStyles.textContainer}>
          <View style={ViewStyles.Row}>
            <ZorviTypography numberOfLines={1} style={{flexShrink: 1}} variant={nameVariant}>
              {communityMember.fullName || t('memberships:unknown')}
            </ZorviTypography>
            {showBadges && <MiniBadges size={16} userId={userId} />}
          </View>
          {showSubText && highlightText === '' && <AboutLines member={communityMember} />}
          {showSubText && highlightText !== '' && (
            <HighlightLine member={communityMember} searchText={highlightText} userId={userId} />
          )}
        </View>
        {RightComponent}
      </View>
    </FadingPressable>
  )
})

const AboutLines = ({member: {aboutMe, interests}}: {member: CommunityMemberRecord}) =>
  [aboutMe, interests].map((text, line) =>
    text ? (
      <Text key={line} numberOfLines={1} style={MemberListStyles.memberText}>
        {text}
      </Text>
    ) : null,
  )

type HighlightLineProps = {member: CommunityMemberRecord; searchText: string; userId: string}

/** The matching text from the member's profile or answers; nothing if only the name matches. */
function HighlightLine({member, searchText, userId}: HighlightLineProps) {
  const answers = useSelector((state: RootState) =>
    selectOneMemberIcebreakerResponses(state, selectActiveCommunityId(state), userId),
  )
  const texts = Object.values(answers).map(({valueString = ''}) => valueString)
  const found = findHighlight([member.aboutMe ?? '', member.interests ?? '', ...texts], searchText)
  if (!found) return null
  return (
    <Text numberOfLines={1} style={MemberListStyles.memberText}>
      {found.before}
      <Text style={[TextStyles.bold, {color: NewPalette.fg}]}>{found.match}</Text>
      {found.after}
    </Text>
  )
}

const styles = StyleSheet.create({fullWidth: {marginRight: 0}})
