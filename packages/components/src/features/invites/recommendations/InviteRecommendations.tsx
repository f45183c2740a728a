import {type ReactNode, useContext, useState} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {lineTouchTarget} from '@/ui/look/touchTarget'
import {ViewStyles} from '@/ui/look/viewStyles'
import {SkeletonCircle, SkeletonText} from '@/ui/skeletons/skeletons'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ContactsSheet} from '../contacts/ContactsSheet'
import {AVATAR_SIZE, InviteStyles} from './InviteStyles'
import {OneInviteRecommendation} from './OneInviteRecommendation'
import {useInviteRecommendations} from './useInviteRecommendations'

type InviteRecommendationsProps = {
  /** Shown if there are no recommendations. */
  EmptyComponent?: ReactNode
  FooterComponent?: ReactNode
  context: string
  style?: StyleProp<ViewStyle>
  title?: string
}

/** Up to three people to invite, and a button that shows all. */
export function InviteRecommendations({
  EmptyComponent,
  FooterComponent,
  context,
  style,
  title,
}: InviteRecommendationsProps) {
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const [isSheetOpen, setIsSheetOpen] = useState(false)
  const {inviteRecommendations: people, isLoading} = useInviteRecommendations({
    communityId,
    context,
    enabled: true,
    limit: 3,
  })
  if (people.length === 0 && !EmptyComponent) return null

  return (
    <>
      <View style={[styles.column, style]}>
        <View style={styles.header}>
          <ZorviTypography role="heading" variant="title2-semibold">
            {title ?? t('members:inviteRecommendations')}
          </ZorviTypography>
          {people.length > 0 && (
            <ZorviTypography
              color={NewPalette.secondary.base}
              onPress={() => setIsSheetOpen(true)}
              role="button"
              style={lineTouchTarget}
              variant="body1-medium"
            >
              {t('shared:viewAll')}
            </ZorviTypography>
          )}
        </View>
        {isLoading && [1, 2, 3].map(row => <SkeletonUi key={row} />)}
        {!isLoading && people.length === 0
          ? EmptyComponent
          : people.map(({contactBookName, isRemoved, phoneNumber, userId}) => (
              <OneInviteRecommendation
                communityId={communityId}
                context={context}
                fullName={contactBookName}
                inviteeUserId={userId}
                isRemoved={isRemoved}
                key={phoneNumber || userId}
                phoneNumber={phoneNumber}
                recommended
              />
            ))}
        {(isLoading || people.length > 0) && FooterComponent}
      </View>
      <ContactsSheet
        context={context}
        loggingParams={{context, type: 'member'}}
        onDismiss={() => setIsSheetOpen(false)}
        visible={isSheetOpen}
      />
    </>
  )
}

function SkeletonUi() {
  return (
    <View style={InviteStyles.row}>
      <SkeletonCircle size={AVATAR_SIZE} />
      <SkeletonText />
    </View>
  )
}

const styles = StyleSheet.create({
  column: {gap: StyleConstants.SPACING},
  header: {...ViewStyles.Row, justifyContent: 'space-between'},
})
