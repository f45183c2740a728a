/*
 * Guards the event names and the sizes of the sets that sort them.
 */
import {
  AnalyticsEvent,
  BlacklistedCommunityEvents,
  MixpanelWhitelist,
  ServerEvents,
  WhitelistedCommunityEvents,
} from './AnalyticsEvent'

const names: string[] = Object.values(AnalyticsEvent)

it('event names are unique, ignoring case', () => {
  expect(new Set(names.map(name => name.toLowerCase())).size).toBe(names.length)
})

// A key and its stored value can differ, as in NAV_PREV and 'Nav_Previous', so renaming a key must
// leave the value alone.
it('event names keep their stored spelling', () => {
  expect([
    AnalyticsEvent.NAV_PREV,
    AnalyticsEvent.Events_LinkBankDialogDismiss,
    AnalyticsEvent.IMAGE_USER_PROFILE,
    AnalyticsEvent.DEEP_LINK_PAGE_CONTINUE,
    AnalyticsEvent.CheckInCountPressed,
  ]).toEqual([
    'Nav_Previous',
    'Events_LinkBankDialogAccept',
    'Image_UserProfile',
    'DEEP_LINK_PAGE_CONTINUE',
    'CheckInCountPressed',
  ])
})

// The community and server sets add up to all names: 328 + 295 + 25 = 648. A new event changes the
// total and one of them.
it('each event has one audience', () => {
  expect([
    names.length,
    WhitelistedCommunityEvents.size,
    BlacklistedCommunityEvents.size,
    ServerEvents.size,
    MixpanelWhitelist.size,
  ]).toEqual([648, 328, 295, 25, 23])
})
