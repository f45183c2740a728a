import {t} from '@/translations/translate'

/**
 * The translations of `events:rsvpGoing`. The first registration type of a new event has this name, in the
 * host's language.
 */
export const defaultTypeNames = ['Going', '参加']

/** Translates a default name into the user's language. */
export const registrationTypeName = (name = '') =>
  defaultTypeNames.includes(name) ? t('events:rsvpGoing') : name
