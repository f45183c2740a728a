import * as prices from './rules/eventPrices'
import * as rights from './rules/eventRights'
import * as texts from './rules/eventTexts'
import * as times from './rules/eventTimes'

/** The event rules, grouped in one object. */
export const SharedEventUtils = {
  BillingDate: times.BillingDate,
  CommunityIds: rights.CommunityIds,
  DeepLink: times.DeepLink,
  EventGuestPrice: prices.EventGuestPrice,
  EventListViewLabel: texts.EventListViewLabel,
  EventPrice: prices.EventPrice,
  EventPriceStringFromRegistrationTypes: prices.EventPriceStringFromRegistrationTypes,
  HasEventEnded: times.HasEventEnded,
  HasOwnerPermissions: rights.HasOwnerPermissions,
  HasReadPermissions: rights.HasReadPermissions,
  HumanReadableDate: texts.HumanReadableDate,
  HumanReadableDateAndTime: texts.HumanReadableDateAndTime,
  HumanReadableDateAndTimeRange: texts.HumanReadableDateAndTimeRange,
  IsCheckInWindowOpen: times.IsCheckInWindowOpen,
  IsPaidEvent: prices.IsPaidEvent,
  IsPersonalEvent: rights.IsPersonalEvent,
  IsPrivateEvent: rights.IsPrivateEvent,
  IsRegistrationClosed: rights.IsRegistrationClosed,
  NormalizedName: times.NormalizedName,
  PaymentStatusForUser: prices.PaymentStatusForUser,
  PriceForUser: prices.PriceForUser,
  PriceOfGuestsForUser: prices.PriceOfGuestsForUser,
  PriorityAccessIsRequiredToRsvp: times.PriorityAccessIsRequiredToRsvp,
  ResolveMinCodeVersion: prices.ResolveMinCodeVersion,
  Url: times.Url,
}
