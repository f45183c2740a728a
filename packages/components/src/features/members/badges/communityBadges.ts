import {t} from '@/translations/translate'
import {NewPalette} from '@/ui/look/palette'

export const CommunityBadgeType = {
  Admin: 'Admin',
  GroupRep: 'GroupRep',
  MembershipTier: 'MembershipTier',
  Unknown: 'Unknown',
} as const
export type CommunityBadgeType = (typeof CommunityBadgeType)[keyof typeof CommunityBadgeType]

/** @public */
export const ResolveCommunityBadgeType = (text = ''): CommunityBadgeType =>
  Object.values(CommunityBadgeType).find(type => type === text) ?? CommunityBadgeType.Unknown

/** A badge that a group gives to some of its members. */
export type CommunityBadgeRecord = {
  /** Background color; defaults to the palette's foreground. */
  color?: string
  description?: string
  emoji?: string
  iconUrl?: string
  id?: string
  name?: string
  type?: string
}

export type CommunityBadges = Record<string, CommunityBadgeRecord>

/** Every group has these badges. Stored fields under the same keys override them. */
export const builtInBadges = {
  get admin() {
    return {
      color: NewPalette.fg,
      description: t('members:adminBadgeDescription'),
      name: t('permissions:adminName'),
      type: CommunityBadgeType.Admin,
    }
  },
  get groupRep() {
    return {
      color: NewPalette.fg,
      description: t('members:groupRepBadgeDescription'),
      name: t('members:groupRepBadge'),
      type: CommunityBadgeType.GroupRep,
    }
  },
} satisfies CommunityBadges

export const withBuiltInBadges = (stored: CommunityBadges | null): CommunityBadges => {
  const badges = {
    ...stored,
    admin: {...builtInBadges.admin, ...stored?.admin},
    groupRep: {...builtInBadges.groupRep, ...stored?.groupRep},
  }
  return Object.fromEntries(Object.entries(badges).map(([id, badge]) => [id, {...badge, id}]))
}
