const {withAppDelegate, withMainActivity} = require('expo/config-plugins')

const replaceOnce = (contents, from, to) => {
  if (contents.includes(to)) return contents
  if (!contents.includes(from)) throw new Error(`The native project no longer holds ${from}`)
  return contents.replace(from, to)
}

/** The native shells start the root component by the name that the script registers. */
module.exports = config => {
  const withAndroid = withMainActivity(config, mod => {
    mod.modResults.contents = replaceOnce(mod.modResults.contents, '"main"', '"Zorvi"')
    return mod
  })
  return withAppDelegate(withAndroid, mod => {
    mod.modResults.contents = replaceOnce(
      mod.modResults.contents,
      'withModuleName: "main"',
      'withModuleName: "Zorvi"',
    )
    return mod
  })
}
