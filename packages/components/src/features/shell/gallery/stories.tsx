import type {ComponentType} from 'react'
import {EditUserProfileStories} from '@/features/account/editProfile/EditUserProfile.stories'
import {MyProfileStories} from '@/features/account/profile/MyProfile.stories'
import {EmailVerificationStories} from '@/features/auth/emailVerification/EmailVerification.stories'
import {DocumentCardStories} from '@/features/content/pages/DocumentCard.stories'
import {LinkPreviewCardStories} from '@/features/content/pages/LinkPreviewCard.stories'
import {WaiverStories} from '@/features/content/waivers/Waiver.stories'
import {WaiverAdminStories} from '@/features/content/waivers/WaiverAdmin.stories'
import {EventAttendanceListItemStories} from '@/features/eventPage/attendance/EventAttendanceListItem.stories'
import {EventActionStories} from '@/features/eventPage/EventAction.stories'
import {WaitlistStatusMessageStories} from '@/features/events/cards/WaitlistStatusMessage.stories'
import {addAllDecorators} from '@/features/gallery/addAllDecorators'
import {DiscoveryGroupCardStories} from '@/features/joining/discovery/DiscoveryGroupCard.stories'
import {JoinNowButtonStories} from '@/features/joining/join/JoinNowButton.stories'
import {EditableImageStories} from '@/features/media/editableImage/EditableImage.stories'
import {UserProfileViewStories} from '@/features/members/profile/UserProfileView.stories'
import {MemberListItemCompactStories} from '@/features/members/rows/MemberListItemCompact.stories'
import {InAppNotificationStories} from '@/features/notifications/banner/InAppNotification.stories'
import {MembershipTierPlaceholderStories} from '@/features/paidMembership/planList/MembershipTierPlaceholder.stories'
import {PaymentMethodStories} from '@/features/payments/card/PaymentMethod.stories'
import {MyPaidMembershipStories} from '@/features/payments/myMembership/MyPaidMembership.stories'
import {MyPaymentsStories} from '@/features/payments/myPayments/MyPayments.stories'
import {LinkedBankAccountStories} from '@/features/payments/payout/LinkedBankAccount.stories'
import {PaywallStories} from '@/features/payments/paywall/Paywall.stories'
import {MemberFacingMembershipTierStories} from '@/features/payments/plans/MemberFacingMembershipTier.stories'
import type {Decorator, StoryGroup} from '@/ui/gallery/storyGroup'
import {ZorviImageStories} from '@/ui/media/ZorviImage.stories'
import {ZorviDialogStories} from '@/ui/overlays/dialogs/ZorviDialog.stories'
import {InAppTutorialStories} from '@/ui/tips/InAppTutorial.stories'
import {CommunityTabStories} from '../drawer/CommunityTab.stories'
import {PieceFrame} from './PieceFrame'

/** All stories, in the gallery's order. */
export const stories: readonly StoryGroup[] = [
  MyPaymentsStories,
  EmailVerificationStories,
  InAppNotificationStories,
  CommunityTabStories,
  JoinNowButtonStories,
  DocumentCardStories,
  LinkPreviewCardStories,
  EventActionStories,
  EventAttendanceListItemStories,
  WaitlistStatusMessageStories,
  DiscoveryGroupCardStories,
  LinkedBankAccountStories,
  MemberFacingMembershipTierStories,
  MembershipTierPlaceholderStories,
  PaymentMethodStories,
  PaywallStories,
  InAppTutorialStories,
  EditUserProfileStories,
  MemberListItemCompactStories,
  MyPaidMembershipStories,
  MyProfileStories,
  UserProfileViewStories,
  WaiverStories,
  WaiverAdminStories,
  ZorviDialogStories,
  EditableImageStories,
  ZorviImageStories,
]

const decorated = (Story: ComponentType, decorators: readonly Decorator[] = []) =>
  function DecoratedStory() {
    return decorators.reduce((inner, Around) => <Around>{inner}</Around>, <Story />)
  }

/** All stories by title and name, wrapped in their decorators. */
export const loadStories = () => {
  const titles = new Map<string, Record<string, ComponentType>>()
  for (const file of stories) {
    const framed = {...file, decorators: [...(file.decorators ?? []), PieceFrame]}
    const {decorators, stories: fileStories, title} = addAllDecorators(framed)
    // Several files may use the same title.
    const storiesOfTitle = titles.get(title) ?? {}
    titles.set(title, storiesOfTitle)
    for (const [name, Story] of Object.entries(fileStories))
      storiesOfTitle[name] = decorated(Story, decorators)
  }
  return titles
}
