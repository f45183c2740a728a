const {resolve} = require('node:path')
const {withAppBuildGradle} = require('expo/config-plugins')

const signingConfigsLine = '    signingConfigs {\n'
const releaseSigning = /( release \{[^}]*?signingConfig signingConfigs\.)debug/

/** Gradle reads the passwords from the file at build time, so they aren't written to the project. */
const uploadKey = file => `${signingConfigsLine}        upload {
            def settings = file(${JSON.stringify(file)})
            def key = new Properties()
            settings.withInputStream { key.load(it) }
            storeFile settings.toPath().resolveSibling(key.storeFile).toFile()
            storePassword key.storePassword
            keyAlias key.keyAlias
            keyPassword key.keyPassword
        }
`

/** Signs release builds with the upload key from a properties file. Default: Android's debug key. */
module.exports = (config, settings) =>
  settings
    ? withAppBuildGradle(config, mod => {
        const {contents} = mod.modResults
        if (contents.includes('signingConfigs.upload')) return mod
        if (!contents.includes(signingConfigsLine) || !releaseSigning.test(contents)) {
          throw new Error('The signing configuration of the native project has changed')
        }
        const file = resolve(mod.modRequest.projectRoot, settings)
        mod.modResults.contents = contents
          .replace(signingConfigsLine, () => uploadKey(file))
          .replace(releaseSigning, '$1upload')
        return mod
      })
    : config
