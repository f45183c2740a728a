import {DefaultPictures} from '@/config/settings'
import type {CommunityProfileRecord} from './communityProfileRecord'

/** The group's logo. Link previews need a picture, so they use the fallback. */
export const GetCommunityLogoUrl = (
  profile: CommunityProfileRecord | null | undefined,
  useFallback = false,
) => profile?.iconUrl || profile?.communityLogo || (useFallback ? DefaultPictures.linkPreview : '')
