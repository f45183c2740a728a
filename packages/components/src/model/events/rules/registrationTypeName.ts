import {t} from '@/translations/translate'

/** What `events:rsvpGoing` says in each language: a new event's first type is called so by its host's. */
export const defaultTypeNames = ['Going', '参加']

/** A name that nobody chose speaks the language of whoever reads it. */
export const registrationTypeName = (name = '') =>
  defaultTypeNames.includes(name) ? t('events:rsvpGoing') : name
