/** App Check is only used on iOS and Android. */
export const startAttestation = () => undefined
