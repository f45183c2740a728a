import type {ComponentType} from 'react'
import type {Decorator, StoryGroup} from '../../../ui/gallery/storyGroup'
import {ZorviImageStories} from '../../../ui/media/ZorviImage.stories'
import {ZorviDialogStories} from '../../../ui/overlays/dialogs/ZorviDialog.stories'
import {InAppTutorialStories} from '../../../ui/tips/InAppTutorial.stories'
import {EditUserProfileStories} from '../../account/editProfile/EditUserProfile.stories'
import {MyProfileStories} from '../../account/profile/MyProfile.stories'
import {EmailVerificationStories} from '../../auth/emailVerification/EmailVerification.stories'
import {DocumentCardStories} from '../../content/pages/DocumentCard.stories'
import {LinkPreviewCardStories} from '../../content/pages/LinkPreviewCard.stories'
import {WaiverStories} from '../../content/waivers/Waiver.stories'
import {WaiverAdminStories} from '../../content/waivers/WaiverAdmin.stories'
import {EventAttendanceListItemStories} from '../../eventPage/attendance/EventAttendanceListItem.stories'
import {EventActionStories} from '../../eventPage/EventAction.stories'
import {WaitlistStatusMessageStories} from '../../events/cards/WaitlistStatusMessage.stories'
import {addAllDecorators} from '../../gallery/addAllDecorators'
import {DiscoveryGroupCardStories} from '../../joining/discovery/DiscoveryGroupCard.stories'
import {JoinNowButtonStories} from '../../joining/join/JoinNowButton.stories'
import {EditableImageStories} from '../../media/editableImage/EditableImage.stories'
import {UserProfileViewStories} from '../../members/profile/UserProfileView.stories'
import {MemberListItemCompactStories} from '../../members/rows/MemberListItemCompact.stories'
import {InAppNotificationStories} from '../../notifications/banner/InAppNotification.stories'
import {MembershipTierPlaceholderStories} from '../../paidMembership/planList/MembershipTierPlaceholder.stories'
import {PaymentMethodStories} from '../../payments/card/PaymentMethod.stories'
import {MyPaidMembershipStories} from '../../payments/myMembership/MyPaidMembership.stories'
import {MyPaymentsStories} from '../../payments/myPayments/MyPayments.stories'
import {LinkedBankAccountStories} from '../../payments/payout/LinkedBankAccount.stories'
import {PaywallStories} from '../../payments/paywall/Paywall.stories'
import {MemberFacingMembershipTierStories} from '../../payments/plans/MemberFacingMembershipTier.stories'
import {CommunityTabStories} from '../drawer/CommunityTab.stories'
import {PieceFrame} from './PieceFrame'

/** Every file of stories, in the order of the gallery. */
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

/** The stories by title and name, each with all that stands around it. */
export const loadStories = () => {
  const titles = new Map<string, Record<string, ComponentType>>()
  for (const file of stories) {
    const framed = {...file, decorators: [...(file.decorators ?? []), PieceFrame]}
    const {decorators, stories: drawn, title} = addAllDecorators(framed)
    // Several files may add to one title.
    const known = titles.get(title) ?? {}
    titles.set(title, known)
    for (const [name, Story] of Object.entries(drawn)) known[name] = decorated(Story, decorators)
  }
  return titles
}
