/** Only iPhones can do this. */
export const revokeAppleToken = async (): Promise<void> => undefined
