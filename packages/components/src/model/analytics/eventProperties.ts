type EventValue =
  | boolean
  | number
  | string
  | readonly string[]
  | {readonly [name: string]: EventValue}
  | null
  | undefined

/** What an event tells beside its name. */
export type EventProperties = Readonly<Record<string, EventValue>>
