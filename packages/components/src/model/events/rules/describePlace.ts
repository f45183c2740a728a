import type {EventRecord} from '../eventRecords.ts'

const startsWithText = (label: string, text: string) =>
  `${label.toLowerCase()},`.startsWith(`${text.trim().toLowerCase()},`)

/**
 * The details that a host has typed, and the place that they picked: "Upper deck · Harbour Square". Leaves out
 * details that the picked place starts with.
 */
export const describePlace = ({
  location,
  locationData,
}: Pick<EventRecord, 'location' | 'locationData'>) => {
  const details = location || ''
  const label = locationData?.label || ''
  return [startsWithText(label, details) ? '' : details, label].filter(Boolean).join(' · ').trim()
}
