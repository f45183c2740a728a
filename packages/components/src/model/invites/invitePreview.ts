import type {EventRecord} from '@/model/events/eventRecords'
import {describePlace} from '@/model/events/rules/describePlace'
import {SharedEventUtils} from '@/model/events/SharedEventUtils'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {GetCommunityLogoUrl} from '@/model/groups/profile/GetCommunityLogoUrl'
import {deviceTimezone} from '@/model/time/deviceTimezone'
import {t} from '@/translations/translate'

/** The preview that an invite link shows in messengers and social networks. */
export const invitePreview = (
  group: CommunityProfileRecord | null | undefined,
  event: EventRecord | null | undefined,
) => {
  const groupName = group?.communityName ?? ''
  const logoUrl = GetCommunityLogoUrl(group, true)
  if (!event) {
    return {
      description: t('invites:previewDescription'),
      imageUrl: logoUrl,
      title: t('invites:previewTitle', {communityName: groupName}),
    }
  }
  const {communityId, image = '', name = '', timestamp = 0, timezone} = event
  const time = SharedEventUtils.HumanReadableDateAndTime(timestamp, deviceTimezone(), timezone)
  return {
    description: `${time} // ${describePlace(event) || t('invites:previewLocationUnknown')}`,
    imageUrl: communityId ? image || logoUrl : image,
    title: communityId
      ? t('invites:previewEventOfGroup', {communityName: groupName, name})
      : t('groupAppearance:shareTitle', {communityName: name}),
  }
}
