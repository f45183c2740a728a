const {resolve} = require('node:path')
const {withAppBuildGradle} = require('expo/config-plugins')

const usual = '    signingConfigs {\n'
const usualRelease = /( release \{[^}]*?signingConfig signingConfigs\.)debug/

/** The passwords stay in the file: nothing of them is written into the project. */
const uploadKey = file => `${usual}        upload {
            def settings = file(${JSON.stringify(file)})
            def key = new Properties()
            settings.withInputStream { key.load(it) }
            storeFile settings.toPath().resolveSibling(key.storeFile).toFile()
            storePassword key.storePassword
            keyAlias key.keyAlias
            keyPassword key.keyPassword
        }
`

/** Release builds are signed with the key that a properties file tells of; without one, with Android's own for trying. */
module.exports = (config, settings) =>
  settings
    ? withAppBuildGradle(config, mod => {
        const {contents} = mod.modResults
        if (contents.includes('signingConfigs.upload')) return mod
        if (!contents.includes(usual) || !usualRelease.test(contents)) {
          throw new Error('The native project signs its releases in another way now')
        }
        const file = resolve(mod.modRequest.projectRoot, settings)
        mod.modResults.contents = contents
          .replace(usual, () => uploadKey(file))
          .replace(usualRelease, '$1upload')
        return mod
      })
    : config
