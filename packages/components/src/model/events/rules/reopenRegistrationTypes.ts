/**
 * The registration types for a copy or the next date of an event. If all are closed, the host has closed
 * registration for one date only, so they are opened again. If only some are closed, they are no longer
 * offered and stay closed.
 */
export const reopenRegistrationTypes = <Type extends {closed?: boolean}>(
  types: Record<string, Type>,
): Record<string, Type> =>
  Object.values(types).every(({closed}) => closed)
    ? Object.fromEntries(Object.entries(types).map(([id, type]) => [id, {...type, closed: false}]))
    : types
