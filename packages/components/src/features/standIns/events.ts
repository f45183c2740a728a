import {TranslationEngine} from '../../ui/translations/TranslationEngine'

/** What the screens of groups need of events until their area lands. */
export const SharedEventUtils = {
  /** In the device's own time zone unless another is given. */
  HumanReadableDateAndTime: (timestamp: number, timeZone?: string) =>
    new Date(timestamp).toLocaleString(TranslationEngine.language, {
      day: 'numeric',
      hour: 'numeric',
      minute: '2-digit',
      month: 'short',
      timeZone,
      weekday: 'short',
    }),
}
