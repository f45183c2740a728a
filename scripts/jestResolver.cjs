const path = require('path')

const ownCode = path.join(__dirname, '..', 'packages') + path.sep

/** The app's own files resolve as in a browser, so that tests don't need native modules. */
module.exports = (request, options) => {
  const isOwn = options.basedir.startsWith(ownCode) && !options.basedir.includes('node_modules')
  const extensions = isOwn
    ? options.extensions.filter(extension => !/^\.(native|ios|android)\./.test(extension))
    : options.extensions
  return options.defaultResolver(request, {...options, extensions})
}
