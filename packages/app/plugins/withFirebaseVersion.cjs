const {sdkVersions} = require('@react-native-firebase/app/package.json')
const {withPodfile} = require('expo/config-plugins')

const podsLine = 'prepare_react_native_project!\n'

const isOlder = (version, other) => version.localeCompare(other, 'en', {numeric: true}) < 0

/** Uses at least this version of Firebase's iOS SDK, if React Native Firebase was released with an older one. */
module.exports = (config, version) =>
  isOlder(sdkVersions.ios.firebase, version)
    ? withPodfile(config, mod => {
        const {contents} = mod.modResults
        if (contents.includes('$FirebaseSDKVersion')) return mod
        if (!contents.includes(podsLine)) {
          throw new Error(`The Podfile doesn't contain ${podsLine}`)
        }
        const versionLine = `$FirebaseSDKVersion = '${version}'\n`
        mod.modResults.contents = contents.replace(podsLine, () => podsLine + versionLine)
        return mod
      })
    : config
