type EventValue = boolean | number | string | readonly string[] | null | undefined

/** What an event tells beside its name. */
export type EventProperties = Readonly<Record<string, EventValue>>
