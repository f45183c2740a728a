/** Only phones can prove to the back end that they run the real app. */
export const startAttestation = () => undefined
