/**
 * The ways to register of another date or of a copy. Who closes all of them closes one date: the next one
 * begins open. One way that is closed among others is no longer offered.
 */
export const reopenRegistrationTypes = <Type extends {closed?: boolean}>(
  types: Record<string, Type>,
): Record<string, Type> =>
  Object.values(types).every(({closed}) => closed)
    ? Object.fromEntries(Object.entries(types).map(([id, type]) => [id, {...type, closed: false}]))
    : types
