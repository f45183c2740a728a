import {DefaultPictures} from '@/config/settings'
import type {CommunityProfileRecord} from './communityProfileRecord'

/** The picture that stands for a group; previews of links want one even where there is none. */
export const GetCommunityLogoUrl = (
  profile: CommunityProfileRecord | null | undefined,
  useFallback = false,
) => profile?.iconUrl || profile?.communityLogo || (useFallback ? DefaultPictures.linkPreview : '')
