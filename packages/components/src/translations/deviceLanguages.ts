/** The user's preferred languages as BCP 47 tags, the first choice first. */
export const getDeviceLanguages = (): readonly string[] => navigator.languages
