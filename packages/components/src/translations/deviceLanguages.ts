const isLanguageTag = (name: string) => {
  try {
    return Intl.getCanonicalLocales(name).length > 0
  } catch {
    return false
  }
}

/** The user's preferred languages as BCP 47 tags, most preferred first. */
export const getDeviceLanguages = (): readonly string[] =>
  // On Linux, browsers may report POSIX names, such as "en-US@posix" or "C", which `Intl` rejects.
  navigator.languages.map(name => name.split('@')[0]).filter(isLanguageTag)
