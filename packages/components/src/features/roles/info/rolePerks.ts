import Calendar from 'lucide-react-native/icons/calendar'
import Clock from 'lucide-react-native/icons/clock'
import CreditCard from 'lucide-react-native/icons/credit-card'
import Gift from 'lucide-react-native/icons/gift'
import MessageCircle from 'lucide-react-native/icons/message-circle'
import Ticket from 'lucide-react-native/icons/ticket'
import {toPercentage} from '@/model/roles/percentage'
import {ResolvePermissionStrings} from '@/model/roles/ResolvePermissionStrings'
import type {RoleDetails, RoleRecord} from '@/model/roles/roleRecords'
import {sortByName} from '@/translations/nameOrder'
import {t} from '@/translations/translate'

/** The topics, events and benefits that only members with the role can open. */
export const listAccess = (details: RoleDetails | null | undefined) => {
  const {benefits = [], events = [], topics = []} = details?.exclusiveAccess ?? {}
  const access = [
    topics.length > 0 && {
      Icon: MessageCircle,
      text: t('roles:topicTag', {count: topics.length}),
    },
    events.length > 0 && {Icon: Calendar, text: t('roles:eventTag', {count: events.length})},
    benefits.length > 0 && {Icon: Gift, text: t('roles:benefitTag', {count: benefits.length})},
  ]
  return access.filter(item => item !== false)
}

/** All perks of a role, in display order. */
export const listPerks = ({benefits = {}}: RoleRecord, details: RoleDetails | null | undefined) => {
  const percentage = toPercentage(benefits.eventDiscountPercent)
  const perks = [
    ...listAccess(details),
    percentage > 0 && {Icon: Ticket, text: t('memberships:eventDiscount', {percentage})},
    benefits.eventPriorityAccess && {Icon: Clock, text: t('memberships:eventPriorityAccess')},
    benefits.paidMembershipExempt && {
      Icon: CreditCard,
      text: t('memberships:paidMembershipExempt'),
    },
  ]
  return perks.filter(perk => perk !== false && perk !== undefined)
}

/** The names of the role's permissions. */
export const listPermissions = ({permissions = {}, roleType}: RoleRecord) =>
  roleType === 'admin'
    ? [t('members:adminPowers')]
    : sortByName(
        Object.entries(permissions).flatMap(
          ([key, isGranted]) => (isGranted && ResolvePermissionStrings(key).name) || [],
        ),
        name => name,
      )
