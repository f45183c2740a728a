const {withAppDelegate, withMainActivity} = require('expo/config-plugins')

const replaceOnce = (contents, from, to) => {
  if (contents.includes(to)) return contents
  if (!contents.includes(from)) throw new Error(`The native project no longer holds ${from}`)
  return contents.replace(from, to)
}

const windowLine = '  var window: UIWindow?\n'
const rootComponent = `${windowLine}\n  var reactNativeFactoryModuleName: String { "Zorvi" }\n`

// Firebase's own plugin looks for the place where the app delegate used to start the script, which
// the scene delegate does now. Remove once it finds its way.
const delegateLine = '    let delegate = ReactNativeDelegate()\n'
const firebase = `    RNFBAppCheckModule.sharedInstance()\n    FirebaseApp.configure()\n${delegateLine}`

/** The native shells start the root component by its name, and Firebase before it. */
module.exports = config => {
  const withAndroid = withMainActivity(config, mod => {
    mod.modResults.contents = replaceOnce(mod.modResults.contents, '"main"', '"Zorvi"')
    return mod
  })
  return withAppDelegate(withAndroid, mod => {
    const named = replaceOnce(mod.modResults.contents, windowLine, rootComponent)
    const configured = replaceOnce(named, delegateLine, firebase)
    mod.modResults.contents = configured.includes('import FirebaseCore')
      ? configured
      : configured.replace('import React\n', 'import FirebaseCore\nimport React\n')
    return mod
  })
}
